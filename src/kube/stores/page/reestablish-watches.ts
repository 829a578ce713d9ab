/*
 * Turns two messages, that the network is online and that power has resumed, into one signal for
 * watches to begin anew. Both listeners hand over the same throttled function.
 */
import { throttle } from "es-toolkit";
import { make } from "#core/container/injectable.ts";
import { powerResumeChannel } from "#core/desktop-operations/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { networkOnlineChannel } from "#core/network-state/contracts.ts";
import { bumpReestablishWatchesSignalInjectionToken } from "#kube/clusters/contracts.ts";

/** A machine that wakes up tells so in several ways. */
export const bumpReestablishWatchesSignalDebouncedInjectable = make(
  "bump-reestablish-watches-signal-debounced",
  (di) =>
    throttle(di.inject(bumpReestablishWatchesSignalInjectionToken), 5_000, { edges: ["leading"] }),
);

/**
 * Only the leading edge counts: a message at 0 s signals at once, and one at 2 s is dropped, not
 * made up for later.
 */
const getListener = (id: string, channel: typeof powerResumeChannel) =>
  getMessageChannelListenerInjectable({
    id,
    channel,
    getHandler: (di) => di.inject(bumpReestablishWatchesSignalDebouncedInjectable),
  });

export const onNetworkOnlineInjectable = getListener(
  "reestablish-watches-on-network-online",
  networkOnlineChannel,
);

export const onPowerResumeInjectable = getListener(
  "reestablish-watches-on-power-resume",
  powerResumeChannel,
);
