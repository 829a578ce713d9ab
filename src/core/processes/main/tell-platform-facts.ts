/*
 * Answers pages that ask for the platform facts, which are injected per request and not when the
 * listener is made.
 */
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { platformFactsChannel } from "../contracts.ts";

export const tellPlatformFactsInjectable = getRequestChannelListenerInjectable({
  channel: platformFactsChannel,
  isAskedAtStart: true,
  getHandler: (di) => async () => di.inject(platformFactsInjectionToken),
});
