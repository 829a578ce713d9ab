import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** Loads this window's page anew. */
export const reloadWindowInjectionToken = getServiceInjectionToken<() => void>("reload-window");

/** What extensions of older versions ask for the path of a file that the user dropped. */
export const webUtilsInjectionToken = getServiceInjectionToken<{
  readonly getPathForFile: (file: File) => Promise<string>;
}>("web-utils");
