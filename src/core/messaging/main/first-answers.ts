/*
 * Answers one request with the answers of all listeners marked as asked at start, keyed by channel
 * id.
 */
import {
  firstAnswersChannel,
  getRequestChannelListenerInjectable,
  requestChannelListenerInjectionToken,
} from "../contracts.ts";

export const firstAnswersListenerInjectable = getRequestChannelListenerInjectable({
  channel: firstAnswersChannel,
  getHandler: (di) => async () => {
    // The handlers run side by side; if one rejects, the whole request does.
    const answers = di
      .injectMany(requestChannelListenerInjectionToken)
      .filter(({ isAskedAtStart }) => isAskedAtStart)
      .map(async ({ channel, handler }) => [channel.id, await handler(undefined)] as const);

    return Object.fromEntries(await Promise.all(answers));
  },
});
