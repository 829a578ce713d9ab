/*
 * Provides a pause that good news can cut short. Two listeners turn the network's return and the
 * machine's waking into one "back" event on a shared emitter. A pause listens to that event and
 * watches the store at the same time, and whichever comes first aborts its delay. The event isn't
 * remembered: it ends the pauses under way, not one that begins later.
 */
import { reaction } from "mobx";
import { authTokenStoreStateInjectionToken } from "#account/contracts.ts";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { onPowerResumeInjectable } from "#core/desktop-operations/main/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { networkOnlineChannel } from "#core/network-state/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";

/** Tells when the platform may be within reach again. */
export const connectivityInjectable = make("connectivity", () =>
  createTypedEventEmitter<{ readonly back: readonly [] }>(),
);

export const noticeNetworkListenerInjectable = getMessageChannelListenerInjectable({
  id: "notice-network-for-account",
  channel: networkOnlineChannel,
  getHandler: (di) => () => di.inject(connectivityInjectable).emit("back"),
});

export const noticeResumeInjectable = getInjectable({
  id: "notice-resume-for-account",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () => {
      di.inject(onPowerResumeInjectable)(() => di.inject(connectivityInjectable).emit("back"));
    },
  }),
});

/**
 * A pause before something is tried again. It ends early when that may go well now: the network is back, the
 * machine has woken up, or the tokens are others.
 */
export const delayUntilHopeInjectable = make("delay-until-hope", (di) => {
  const delay = di.inject(delayInjectionToken);
  const connectivity = di.inject(connectivityInjectable);
  const storeState = di.inject(authTokenStoreStateInjectionToken);

  return async (milliseconds: number, signal?: AbortSignal): Promise<void> => {
    // Belongs to this pause alone, so that ending it leaves the caller's signal and other pauses
    // untouched.
    const ending = new AbortController();
    const end = () => ending.abort();
    const stopListening = connectivity.on("back", end);
    // The effect runs when the text changes, not on the first reading, so the tokens already there
    // don't end the pause at once. Joining both values makes either one count: a new access token,
    // or a refresh token newly refused or accepted. A mere change of the refresh trigger doesn't.
    const stopFollowing = reaction(() => {
      const store = storeState.get();

      return `${store?.access_token} ${store?.refreshTokenInvalidGrant}`;
    }, end);

    try {
      await delay(milliseconds, signal ? AbortSignal.any([signal, ending.signal]) : ending.signal);
    } finally {
      // Runs however the delay ends. Otherwise each retry would leave a listener and a reaction
      // behind.
      stopListening();
      stopFollowing();
    }
  };
});
