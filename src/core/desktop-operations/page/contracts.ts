import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Loads this window's page anew. */
export const reloadWindowInjectionToken = getServiceInjectionToken<() => void>("reload-window");
