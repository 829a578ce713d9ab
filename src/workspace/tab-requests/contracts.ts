import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

// How the main process, which has no main view, lets the application window show one of its tabs

export const showTabChannel = getRequestChannel<{ readonly type: string }>("show-tab");

export const resetTabVisibilityScopeChannel = getRequestChannel("reset-tab-visibility-scope");

/** Shows the tab of an older type, in main: `di.inject(showTabInjectionToken, "welcome")()` */
export const showTabInjectionToken = getInjectionToken2<(type: string) => () => void>({
  id: "show-tab",
  cardinality: "one",
})();

/** Lets all tabs of the main view be seen. */
export const resetTabVisibilityScopeInjectionToken = getServiceInjectionToken<() => void>(
  "reset-tab-visibility-scope",
);
