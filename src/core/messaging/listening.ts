/*
 * Keeps the listeners registered in this process enlisted with its transport while the application
 * runs. MobX reactions watch the computed lists of message and of request listeners; on a change,
 * those gone are withdrawn first and new ones enlisted. Stopping ends the reactions and withdraws
 * everything.
 */
import { type IComputedValue, reaction } from "mobx";
import {
  beforeApplicationIsLoadingInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  enlistRequestChannelListenerInjectionToken,
  messageChannelListenerInjectionToken,
  requestChannelListenerInjectionToken,
} from "./contracts.ts";

/** Keeps exactly the current listeners enlisted, until it is stopped. */
const keepEnlisted = <Listener>(
  listeners: IComputedValue<readonly Listener[]>,
  enlist: (listener: Listener) => Disposer,
): Disposer => {
  // Holds what is enlisted now. Keys compare by identity, so a listener made anew counts as a new
  // one.
  const withdrawals = new Map<Listener, Disposer>();

  const withdrawAllBut = (staying: ReadonlySet<Listener>) => {
    for (const [listener, withdraw] of withdrawals) {
      if (!staying.has(listener)) {
        withdrawals.delete(listener);
        withdraw();
      }
    }
  };

  const stopFollowing = reaction(
    () => new Set(listeners.get()),
    (current) => {
      // First, since a new listener may take the place of one that has left.
      withdrawAllBut(current);

      // `difference` takes the Map as a set of its keys. With a and b enlisted and b and c
      // current, a is withdrawn above and only c is enlisted here.
      for (const listener of current.difference(withdrawals)) {
        withdrawals.set(listener, enlist(listener));
      }
    },
    { fireImmediately: true },
  );

  // The reaction ends first, so no later change can enlist again; an empty set then keeps none.
  return () => {
    stopFollowing();
    withdrawAllBut(new Set());
  };
};

/** Lets other processes reach the listeners of this one. */
export const listeningOfChannels = getTemporalStartableStoppable({
  id: "listening-of-channels",
  getStartAndGetStopper: (di) => {
    const computedInjectMany = di.inject(computedInjectManyInjectionToken);

    return () =>
      disposer(
        keepEnlisted(
          computedInjectMany(messageChannelListenerInjectionToken),
          di.inject(enlistMessageChannelListenerInjectionToken),
        ),
        keepEnlisted(
          computedInjectMany(requestChannelListenerInjectionToken),
          di.inject(enlistRequestChannelListenerInjectionToken),
        ),
      );
  },
  whenToStart: beforeApplicationIsLoadingInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
