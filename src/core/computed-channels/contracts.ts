import type { IComputedValue } from "mobx";
import type { FactoryOf, Injectable } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import {
  type Channel,
  type ComputedChannel,
  type ComputedChannelArgument,
  getMessageChannel,
} from "#core/messaging/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";

/**
 * Gives the value that another process computes, as a computed value of this one. Until the first value
 * arrives it is the pending value. It is computed only while somebody follows it:
 *
 *     const follow = di.inject(followComputedChannelInjectionToken);
 *     const openTabs = follow({ channel: openTabsChannel, pendingValue: noTabs })();
 */
export const followComputedChannelInjectionToken = getInjectionToken<
  <Value, Argument extends ComputedChannelArgument, PendingValue>(options: {
    readonly channel: ComputedChannel<Value, Argument>;
    /** The same object each time, so that all who ask share one computed value. */
    readonly pendingValue: PendingValue;
  }) => FactoryOf<IComputedValue<Value | PendingValue>, Argument>
>({ id: "follow-computed-channel" });

type Observer = (argument: ComputedChannelArgument) => Reactive<unknown>;

export const computedChannelObserverInjectionToken = getInjectionToken<{
  readonly channel: Channel;
  readonly observer: Observer;
}>({ id: "computed-channel-observer" });

/** The providers that are not declared with `getComputedChannelObserverInjectable`. */
export const computedChannelProviderInjectionToken = getInjectionToken<{
  readonly channel: Channel;
  readonly provide: Observer;
}>({ id: "computed-channel-provider" });

/**
 * Provides the value of a channel to all processes. One process does it for each channel:
 *
 *     export const openTabsObserverInjectable = getComputedChannelObserverInjectable(
 *       openTabsChannel,
 *       (di) => di.inject(openTabsInjectable),
 *     );
 */
export const getComputedChannelObserverInjectable = <
  Value,
  Argument extends ComputedChannelArgument,
>(
  channel: ComputedChannel<Value, Argument>,
  observe: (di: Di, argument: Argument) => Reactive<Value>,
  options: { readonly tags?: readonly unknown[] } = {},
): Injectable<() => { readonly channel: Channel; readonly observer: Observer }> =>
  getInjectable({
    ...options,
    id: `computed-channel-observer-for-${channel.id}`,
    injectionToken: computedChannelObserverInjectionToken,
    instantiate: (di) => ({
      channel,
      observer: (argument) => observe(di, argument as Argument),
    }),
  });

/** One computed value that somebody follows. */
export type Observation = {
  /** Unique among all processes. */
  readonly observationId: string;
  readonly channelId: string;
  readonly argument: ComputedChannelArgument;
};

export type FollowingMessage = Observation & {
  readonly status: "became-observed" | "became-unobserved";
};

/** Tells all processes who follows what, so that the one that provides it knows. */
export const computedChannelAdministrationChannel = getMessageChannel<FollowingMessage>(
  "computed-channel-administration-channel",
);
