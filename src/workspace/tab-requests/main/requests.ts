import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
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
  instantiate: (di, type) => () =>
    di.inject(sendMessageToChannelInjectionToken)(showTabChannel, { type }),
});

export const resetTabVisibilityScopeInjectable = provide(
  resetTabVisibilityScopeInjectionToken,
  (di) => () => di.inject(sendMessageToChannelInjectionToken)(resetTabVisibilityScopeChannel),
);
