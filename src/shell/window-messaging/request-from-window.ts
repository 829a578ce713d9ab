/*
 * Asks another window by way of main: sender, target, channel id and request travel together in
 * one relay request, and the result that comes back is unwrapped into a value or a rejection.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { relayRequestChannel } from "./channels.ts";
import { requestFromWindowInjectionToken, thisWindowIdInjectionToken } from "./contracts.ts";

export const requestFromWindowInjectable = getInjectable({
  id: "request-from-window-through-main",
  injectionToken: requestFromWindowInjectionToken,
  instantiate: (di) => {
    const from = di.inject(thisWindowIdInjectionToken);
    const requestFromMain = di.inject(requestFromChannelInjectionToken);

    return async (to, { id: channelId }, request?: unknown) => {
      const result = await requestFromMain(relayRequestChannel, { from, to, channelId, request });

      // Only the text of a failure comes back, so a TypeError("odd") in the other window rejects
      // here as a plain Error("odd").
      if (!result.isOk) {
        throw new Error(result.error);
      }

      return result.value as never;
    };
  },
});
