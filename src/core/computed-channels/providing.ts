/*
 * Computes values for followers in any process and sends them out. The administration listener
 * keeps one provision for each pair of channel id and argument, however many follow it. The first
 * follower creates it, further ones make it send again, and the last one to leave stops it. Its
 * reaction looks up the provider, reads the value and sends each change to all processes.
 */
import { comparer, computed, observable, reaction, runInAction } from "mobx";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { CompositeMap } from "#core/container/composite-map.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  computedChannelProvidersStartedChannel,
  computedChannelValueReceiverChannel,
} from "./channels.ts";
import {
  computedChannelAdministrationChannel,
  computedChannelObserverInjectionToken,
  computedChannelProviderInjectionToken,
  type Observation,
} from "./contracts.ts";
import { forgetUnlessFollowedInjectable } from "./following.ts";

/** A value that this process computes for those who follow it, as far as it provides the channel. */
type Provision = {
  /**
   * Ids are kept rather than a number, because the same observation may be reported again after
   * providers have started.
   */
  readonly observationIds: Set<string>;
  /**
   * Sends the current value although it hasn't changed, for a follower that has just joined and
   * may have cleared its own copy.
   */
  readonly sendAgain: () => void;
  readonly stop: Disposer;
};

export const computedChannelAdministrationListenerInjectable = getMessageChannelListenerInjectable({
  id: "computed-channel-administration",
  channel: computedChannelAdministrationChannel,
  getHandler: (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);
    const forgetUnlessFollowed = di.inject(forgetUnlessFollowedInjectable);
    const provisions = new CompositeMap<Provision>();

    const computedInjectMany = di.inject(computedInjectManyInjectionToken);
    const observers = computedInjectMany(computedChannelObserverInjectionToken);
    const providers = computedInjectMany(computedChannelProviderInjectionToken);

    // Observers come before providers, and the first match wins. Both lists are reactive, so the
    // search runs again when something is registered or deregistered.
    const findObserver = (channelId: string) =>
      observers.get().find(({ channel }) => channel.id === channelId)?.observer ??
      providers.get().find(({ channel }) => channel.id === channelId)?.provide;

    const provide = ({ channelId, argument, observationId }: Observation): Provision => {
      const timesAsked = observable.box(1);
      // Most channels have their provider in another process. It may also come later, with an extension.
      const observer = computed(() => findObserver(channelId));
      // It is kept apart from the search: if a changed list still gives the same function, this
      // isn't computed again and the value being observed stays in place.
      const provided = computed(() => observer.get()?.(argument));

      return {
        observationIds: new Set([observationId]),
        // The count is part of what the reaction compares. With the value still 1, going from
        // `timesAsked` 1 to 2 makes the result differ, so 1 is sent once more.
        sendAgain: () => timesAsked.set(timesAsked.get() + 1),
        stop: reaction(
          () => {
            // Without a provider here this is `undefined`, and the effect sends nothing. The
            // reaction stays, so a provider that is registered later is picked up.
            const value = provided.get();

            return value && { observed: value.get(), timesAsked: timesAsked.get() };
          },
          (current) =>
            current &&
            sendMessageToChannel(computedChannelValueReceiverChannel, {
              channelId,
              argument,
              observed: current.observed,
            }),
          { equals: comparer.structural, fireImmediately: true },
        ),
      };
    };

    const startObserving = (observation: Observation) => {
      const { observationId, channelId, argument } = observation;
      const key = [channelId, argument];
      const provision = provisions.get(key);

      if (!provision) {
        provisions.set(key, provide(observation));
      } else if (!provision.observationIds.has(observationId)) {
        // An id that is already known gets this far neither to be added nor to cause another
        // sending.
        provision.observationIds.add(observationId);
        provision.sendAgain();
      }
    };

    const stopObserving = ({ observationId, channelId, argument }: Observation) => {
      const key = [channelId, argument];
      const provision = provisions.get(key);
      provision?.observationIds.delete(observationId);

      // With two followers, the first to leave brings the size to 1 and the value goes on being
      // computed; the second brings it to 0. For an unknown pair the comparison is with
      // `undefined`, so nothing happens.
      if (provision?.observationIds.size === 0) {
        provisions.delete(key);
        provision.stop();
        // Processes get all values, and would collect what nobody keeps up to date any more.
        forgetUnlessFollowed(channelId, argument);
      }
    };

    // Within the action the new reaction waits, so the provision is already in the map when its
    // first value is sent.
    return ({ status, ...observation }) =>
      runInAction(() =>
        status === "became-observed" ? startObserving(observation) : stopObserving(observation),
      );
  },
});

export const announceComputedChannelProvidersStartedInjectable = getInjectable({
  id: "announce-computed-channel-providers-started",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    // This makes followers report again what they follow, which reaches a process that had not
    // loaded when they first did.
    run: () =>
      di.inject(sendMessageToChannelInjectionToken)(computedChannelProvidersStartedChannel),
  }),
});
