/*
 * Answers a window's request with main's record of platform facts, which is injected when the
 * request comes.
 */
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { platformFactsChannel, platformFactsInjectionToken } from "../contracts.ts";

export const tellPlatformFactsInjectable = getRequestChannelListenerInjectable({
  channel: platformFactsChannel,
  isAskedAtStart: true,
  getHandler: (di) => async () => di.inject(platformFactsInjectionToken),
});
