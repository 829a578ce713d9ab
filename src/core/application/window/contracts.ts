import { getInjectionToken } from "#core/container/injection-token.ts";

/** Starts the application in a window. When it fails before it has loaded, the user can try again. */
export const startWindowInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "start-window",
});
