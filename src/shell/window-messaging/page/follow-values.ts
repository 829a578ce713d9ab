/*
 * Gives a window computed values that live in another window. A value is asked for through main
 * when something here begins to observe it and given up when nothing does any more. In between,
 * arriving envelopes write to its state box, found by observation id in the shared map, and the
 * computed value passes that on.
 */
import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  onBecomeObserved,
  onBecomeUnobserved,
  runInAction,
} from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  type Channel,
  type ComputedChannelArgument,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { observeChannel, unobserveChannel } from "../channels.ts";
import {
  computedChannelOfWindowInjectionToken,
  getWindowKey,
  thisWindowIdInjectionToken,
  type WindowId,
} from "../contracts.ts";

/** The values that this window follows now, by observation id. */
export const observationsInThisWindowInjectable = make(
  "observations-in-this-window",
  () =>
    new Map<
      string,
      { readonly state: IObservableValue<unknown>; readonly pendingValue: unknown }
    >(),
);

export const computedChannelOfWindowInjectable = getInjectable({
  id: "computed-channel-of-window-through-main",
  injectionToken: computedChannelOfWindowInjectionToken,
  instantiate: (di) => {
    const from = di.inject(thisWindowIdInjectionToken);
    const observations = di.inject(observationsInThisWindowInjectable);
    const ask = di.inject(withOrphanPromiseForInjectionToken)("computed-channel-of-window")(
      di.inject(requestFromChannelInjectionToken),
    );
    const followed = new Map<string, IComputedValue<unknown>>();
    let count = 0;

    const follow = (
      of: WindowId,
      { id: channelId }: Channel,
      pendingValue: unknown,
      argument: ComputedChannelArgument,
    ) => {
      // Equal targets share one computed value and one observation. A missing argument is written
      // as null in the array, so window key "a" and channel "b" give ["a","b",null].
      const key = JSON.stringify([getWindowKey(of), channelId, argument]);

      return getOrInsertWith(followed, key, () => {
        count += 1;
        // The key of this window in front keeps ids of different windows apart in main: the third
        // value followed by window "a" is "a:3".
        const observationId = `${getWindowKey(from)}:${count}`;
        const state = observable.box(pendingValue, { deep: false });
        const value = computed(() => state.get());

        onBecomeObserved(value, () => {
          // The state is registered before main is asked, so that the first value has somewhere to
          // go.
          observations.set(observationId, { state, pendingValue });
          ask(observeChannel, { from, of, channelId, argument, observationId });
        });

        // Taking the value out of the followed map makes the next call create a new one with a new
        // id. The state returns to the pending value, so a later read outside a reaction gives
        // that and not a stale value.
        onBecomeUnobserved(value, () => {
          observations.delete(observationId);
          followed.delete(key);
          runInAction(() => state.set(pendingValue));
          ask(unobserveChannel, { observationId });
        });

        return value;
      });
    };

    return ({ of, channel, pendingValue }) =>
      ((argument?: ComputedChannelArgument) =>
        follow(of, channel, pendingValue, argument)) as never;
  },
});
