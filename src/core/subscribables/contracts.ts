import { computed } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { getLoadSource } from "./load-source.ts";
import { createSubscribable } from "./subscribable.ts";
import type { DerivedSource, Source, Subscribable } from "./types.ts";

export type {
  DerivedSource,
  PushingSource,
  Sink,
  Source,
  Subscribable,
  Subscription,
} from "./types.ts";

/** The timeout that subscribables wait with. */
export const setSubscribableTimeoutInjectionToken = getServiceInjectionToken<
  (callback: () => void, milliseconds: number) => Disposer
>("set-subscribable-timeout");

/** Texts and numbers: equal keys then share one subscribable, and one load. */
type Keys = readonly (string | number)[];

type Declaration<Value, SomeKeys extends Keys> = {
  readonly id: string;
  /** For how long data stays live after its last subscriber has left: 5000 unless given. */
  readonly gracePeriodMs?: number;
} & (
  | {
      readonly load: Instantiable<() => (...keys: SomeKeys) => Promise<Value>>;
      readonly source?: never;
    }
  | {
      readonly source: Instantiable<() => (...keys: SomeKeys) => Source<Value>>;
      readonly load?: never;
    }
);

/**
 * Declares data that is live while somebody subscribes to it, by its type and that of its keys:
 *
 *     export const backups = getSubscribableInjectableBunch<Backup[], [clusterId: string]>()({
 *       id: "backups",
 *       load: {
 *         consumptions: [fetchBackupsInjectionToken],
 *         instantiate: (di) => di.inject(fetchBackupsInjectionToken),
 *       },
 *     });
 *
 *     const subscription = di.inject(backups.subscribable, "some-cluster").subscribe();
 */
export const getSubscribableInjectableBunch =
  <Value, SomeKeys extends Keys = []>() =>
  ({ id, gracePeriodMs = 5_000, load, source }: Declaration<Value, SomeKeys>) => {
    const sourceInjectable = getInjectableForInstantiable<
      () => (...keys: SomeKeys) => Source<Value> | Promise<Value>
    >(`subscribable-${id}-source`, load ?? source);

    const subscribable = getInjectable2({
      id: `subscribable-${id}`,
      consumptions: [setSubscribableTimeoutInjectionToken],
      instantiate: (di) => {
        const getSetTimer = di.inject(setSubscribableTimeoutInjectionToken);
        const getSource = di.inject(sourceInjectable);

        return (...keys: SomeKeys) =>
          createSubscribable({
            name: `${id}(${keys.join(", ")})`,
            source: load
              ? getLoadSource(async () => getSource()(...keys) as Promise<Value>)
              : (getSource()(...keys) as Source<Value>),
            gracePeriodMs,
            setTimer: getSetTimer(),
          });
      },
    });

    return getInjectableBunch({
      subscribable,
      _private: getInjectableBunch({ source: sourceInjectable }),
    });
  };

/** The value by now, for who does not follow it. */
export const readOnce = async <Value>(subscribable: Subscribable<Value>): Promise<Value> => {
  const subscription = subscribable.subscribe();

  try {
    return (await subscription.value).get();
  } finally {
    subscription.dispose();
  }
};

/** The same data seen through a function: `derivedSubscribable(pods, (items) => items.length)` */
export const derivedSubscribable = <Value, Derived>(
  subscribable: Subscribable<Value>,
  derive: (value: Value) => Derived,
): Subscribable<Derived> => ({
  isLive: subscribable.isLive,
  subscribe: () => {
    const subscription = subscribable.subscribe();
    const value = subscription.value.then((original) => computed(() => derive(original.get())));
    value.catch(noop);

    return { ...subscription, value };
  },
});

export const isDerivedSource = <Value>(source: Source<Value>): source is DerivedSource<Value> =>
  "derive" in source;
