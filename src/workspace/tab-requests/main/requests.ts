/*
 * Implements the two tab services for the main process by sending a request to the application
 * window, where the listeners do the work.
 */
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { tellApplicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import {
  resetTabVisibilityScopeChannel,
  resetTabVisibilityScopeInjectionToken,
  showTabChannel,
  showTabInjectionToken,
} from "../contracts.ts";

export const showTabInjectable = getInjectable({
  id: "show-tab",
  injectionToken: showTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Each type has one function of its own, which keeps the type. The sender is looked up at each
  // call, not when the function is made.
  instantiate: (di, type) => () =>
    di.inject(tellApplicationWindowInjectionToken)(showTabChannel, { type }),
});

export const resetTabVisibilityScopeInjectable = provide(
  resetTabVisibilityScopeInjectionToken,
  (di) => () => di.inject(tellApplicationWindowInjectionToken)(resetTabVisibilityScopeChannel),
);
