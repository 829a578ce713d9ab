import { getInjectionToken } from "#core/container/injection-token.ts";

/**
 * Starts the application in main. When it fails before it has loaded, no window would ever start: the
 * user is told, and the process ends.
 */
export const startMainProcessInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "start-main-process",
});
