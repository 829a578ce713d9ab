/*
 * Turns values that arrive as messages into MobX computed values. Each pair of channel id and
 * argument has one state box: the receiver listener fills it, and the computed values handed to
 * followers read it. When such a computed value becomes observed or unobserved, it updates the map
 * of observations and tells all processes. The map decides whether a stored value may be
 * forgotten, and it is also what gets repeated when a process announces its providers.
 */
import {
  comparer,
  computed,
  observable,
  onBecomeObserved,
  onBecomeUnobserved,
  runInAction,
} from "mobx";
import { getInjectable2, make, provide } from "#core/container/injectable.ts";
import {
  type Channel,
  type ComputedChannelArgument,
  getMessageChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  computedChannelProvidersStartedChannel,
  computedChannelValueReceiverChannel,
} from "./channels.ts";
import {
  computedChannelAdministrationChannel,
  followComputedChannelInjectionToken,
  type Observation,
} from "./contracts.ts";

/** The channels that this process follows now, by observation id. */
export const observedComputedChannelsInjectable = make(
  "observed-computed-channels",
  () => new Map<string, Observation>(),
);

/**
 * The random part tells processes apart and the counter tells the observations within one apart,
 * so the third id of a process ends in `-3`. The generator must be shared within the process, or
 * the counter would start again.
 */
export const getObservationIdInjectable = make("get-computed-channel-observation-id", () => {
  const process = Math.random().toString(36).slice(2);
  let count = 0;

  return () => {
    count += 1;

    return `${process}-${count}`;
  };
});

/** The latest value that has arrived for a channel and an argument, if one has. */
export const computedChannelObservableStateInjectable = getInjectable2({
  id: "computed-channel-observable-state",
  // The parameters go unused here, but they select the instance: the listener that writes and the
  // computed value that reads must get the same box for the same pair. The value is wrapped in an
  // object so that a provided `undefined` differs from nothing having arrived. With structural
  // comparison, receiving an equal value again notifies nobody.
  instantiate: () => (_channelId: string, _argument: ComputedChannelArgument) =>
    observable.box<{ readonly value: unknown } | undefined>(undefined, {
      deep: false,
      equals: comparer.structural,
    }),
});

/** Forgets the value of a channel that nobody follows any more: it may soon be outdated. */
export const forgetUnlessFollowedInjectable = make(
  "forget-computed-channel-unless-followed",
  (di) => {
    const observations = di.inject(observedComputedChannelsInjectable);

    return (channelId: string, argument: ComputedChannelArgument) => {
      // Arguments are compared by identity. Several observations can match one pair, for example
      // when two followers use different pending values, and one of them is enough to keep the
      // value.
      const isFollowed = observations
        .values()
        .some((other) => other.channelId === channelId && other.argument === argument);

      if (!isFollowed) {
        di.inject(computedChannelObservableStateInjectable, channelId, argument).set(undefined);
      }
    };
  },
);

export const computedChannelInjectable = getInjectable2({
  id: "computed-channel",
  consumptions: [sendMessageToChannelInjectionToken],
  instantiate: (di) => {
    const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken)();
    const observations = di.inject(observedComputedChannelsInjectable)();
    const getObservationId = di.inject(getObservationIdInjectable)();
    const getState = di.inject(computedChannelObservableStateInjectable);
    const forgetUnlessFollowed = di.inject(forgetUnlessFollowedInjectable)();

    return (channel: Channel, pendingValue: unknown, argument: ComputedChannelArgument) => {
      const state = getState(channel.id, argument);
      const observation = {
        observationId: getObservationId(),
        channelId: channel.id,
        argument,
      };

      // The wrapper is tested, not the value in it, so an arrived 0, `false` or `undefined`
      // replaces the pending value.
      const followed = computed(() => {
        const latest = state.get();

        return latest ? latest.value : pendingValue;
      });

      onBecomeObserved(followed, () =>
        runInAction(() => {
          // This must come before the observation is added, which would otherwise count as a
          // follower and keep an old value. Values arrive here even while nobody in this process
          // follows them, so one may be left over.
          forgetUnlessFollowed(channel.id, argument);
          observations.set(observation.observationId, observation);
          sendMessageToChannel(computedChannelAdministrationChannel, {
            ...observation,
            status: "became-observed",
          });
        }),
      );

      onBecomeUnobserved(followed, () =>
        runInAction(() => {
          // Here the order is the reverse: the observation has to be gone before the check, or it
          // would keep its own value alive.
          observations.delete(observation.observationId);
          forgetUnlessFollowed(channel.id, argument);
          sendMessageToChannel(computedChannelAdministrationChannel, {
            ...observation,
            status: "became-unobserved",
          });
        }),
      );

      return followed;
    };
  },
});

export const followComputedChannelInjectable = provide(
  followComputedChannelInjectionToken,
  (di) =>
    ({ channel, pendingValue }) =>
      ((argument?: ComputedChannelArgument) =>
        di.inject(computedChannelInjectable, channel, pendingValue, argument)) as never,
);

export const computedChannelReceiverChannelListenerInjectable = getMessageChannelListenerInjectable(
  {
    id: "computed-channel-value-receiver",
    channel: computedChannelValueReceiverChannel,
    // The value is stored whether or not this process follows it, so it can also be read without
    // being observed.
    getHandler:
      (di) =>
      ({ channelId, argument, observed }) =>
        runInAction(() =>
          di
            .inject(computedChannelObservableStateInjectable, channelId, argument)
            .set({ value: observed }),
        ),
  },
);

export const observeAgainOnProvidersStartedListenerInjectable = getMessageChannelListenerInjectable(
  {
    id: "observe-computed-channels-again-on-providers-started",
    channel: computedChannelProvidersStartedChannel,
    getHandler: (di) => {
      const sendMessageToChannel = di.inject(sendMessageToChannelInjectionToken);
      const observations = di.inject(observedComputedChannelsInjectable);

      return () => {
        // The ids stay the same, so a process that already knows an observation doesn't count it
        // twice.
        for (const observation of observations.values()) {
          sendMessageToChannel(computedChannelAdministrationChannel, {
            ...observation,
            status: "became-observed",
          });
        }
      };
    },
  },
);
