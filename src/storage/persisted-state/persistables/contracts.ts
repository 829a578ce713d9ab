import {
  type IObservableArray,
  type IObservableValue,
  type ObservableMap,
  type ObservableSet,
  observable,
} from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { instancePurgeCallbackToken } from "#core/container/extension-tokens.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { type PersistableState, persistInjectionToken, toStorageKeySegment } from "../contracts.ts";

// A persistable is a persisted value that a feature declares, and that is kept under the feature's id: apart
// from those of others, and shared by main and windows when they register it with the same feature.

type NoKeys = readonly [];

type Options<Default, Consumptions extends readonly AnyToken[]> = {
  /** Unique in the feature, and a valid part of a storage key, as are the parts that callers add. */
  readonly id: string;
  readonly defaultValue: Instantiable<() => Promise<Default>, Consumptions>;
};

/**
 * Declares a persisted value, as a box that starts with the default:
 *
 *     export const zoomInjectableBunch = getPersistableValueInjectableBunch<number>()({
 *       id: "zoom",
 *       defaultValue: { instantiate: () => async () => 1 },
 *     });
 *
 *     const zoom = await di.inject(zoomInjectableBunch.persistable);
 *
 * With keys there is a value for each combination of them:
 * `getPersistableValueInjectableBunch<number, [clusterId: string]>()`
 */
export const getPersistableValueInjectableBunch =
  <Value, Keys extends readonly string[] = NoKeys>() =>
  <const Consumptions extends readonly AnyToken[] = readonly []>(
    options: Options<Value, Consumptions>,
  ) =>
    getPersistableBunch<Value, IObservableValue<Value>, Keys>(options, (value) =>
      observable.box(value, { deep: false }),
    );

/** As `getPersistableValueInjectableBunch`, for a list that is empty unless there is a default. */
export const getPersistableArrayInjectableBunch =
  <Item, Keys extends readonly string[] = NoKeys>() =>
  <const Consumptions extends readonly AnyToken[] = readonly []>(
    options: OptionalDefault<Iterable<Item>, Consumptions>,
  ) =>
    getPersistableBunch<Iterable<Item>, IObservableArray<Item>, Keys>(
      { defaultValue: noItems, ...options },
      (items) => observable.array([...items], { deep: false }),
    );

/** As `getPersistableValueInjectableBunch`, for a map that is empty unless there is a default. */
export const getPersistableMapInjectableBunch =
  <Name, Value, Keys extends readonly string[] = NoKeys>() =>
  <const Consumptions extends readonly AnyToken[] = readonly []>(
    options: OptionalDefault<Iterable<readonly [Name, Value]>, Consumptions>,
  ) =>
    getPersistableBunch<Iterable<readonly [Name, Value]>, ObservableMap<Name, Value>, Keys>(
      { defaultValue: noItems, ...options },
      (entries) => observable.map([...entries], { deep: false }),
    );

/** As `getPersistableValueInjectableBunch`, for a set that is empty unless there is a default. */
export const getPersistableSetInjectableBunch =
  <Item, Keys extends readonly string[] = NoKeys>() =>
  <const Consumptions extends readonly AnyToken[] = readonly []>(
    options: OptionalDefault<Iterable<Item>, Consumptions>,
  ) =>
    getPersistableBunch<Iterable<Item>, ObservableSet<Item>, Keys>(
      { defaultValue: noItems, ...options },
      (items) => observable.set([...items], { deep: false }),
    );

type OptionalDefault<Default, Consumptions extends readonly AnyToken[]> = Pick<
  Options<Default, Consumptions>,
  "id"
> &
  Partial<Options<Default, Consumptions>>;

const noItems = { instantiate: () => async () => [] };

const validKeyPart = /^[a-z0-9]([-a-z0-9_.]*[a-z0-9])?$/;

/** Ids of features are free texts. */
export const toValidKeyPart = (text: string): string =>
  validKeyPart.test(text) ? text : toStorageKeySegment(text);

const getPersistableBunch = <
  Default,
  State extends PersistableState,
  Keys extends readonly string[],
>(
  { id, defaultValue }: Options<Default, readonly AnyToken[]>,
  createState: (defaultValue: Default) => State,
) => {
  const defaultValueInjectable = getInjectableForInstantiable(
    `persistable-${id}-default-value`,
    defaultValue,
  );
  const letGoByState = new WeakMap<PersistableState, Disposer>();

  const persistable = getInjectable2({
    id: `persistable-${id}`,
    consumptions: [persistInjectionToken],
    instantiate: (di) => {
      if (di.scopeIds.length === 0) {
        throw new Error(
          `Tried to inject persistable "${id}", but it is not registered by a feature. A persistable must be registered within a scope, which is what namespaces its storage.`,
        );
      }

      const getDefaultValue = di.inject(defaultValueInjectable);
      const persist = di.inject(persistInjectionToken)();
      const scope = di.scopeIds.map(toValidKeyPart);

      return async (...keys: Keys): Promise<State> => {
        const state = createState(await getDefaultValue());
        letGoByState.set(state, (await persist([...scope, id, ...keys], state)) ?? noop);

        return state;
      };
    },
  });

  const letGoOfPersistence = getInjectable({
    id: `persistable-${id}-let-go-of-persistence`,
    injectionToken: instancePurgeCallbackToken.for(persistable),
    instantiate:
      () =>
      ({ instance }) =>
        void instance.then((state) => letGoByState.get(state)?.(), noop),
  });

  return getInjectableBunch({
    persistable,
    _private: getInjectableBunch({ defaultValue: defaultValueInjectable, letGoOfPersistence }),
  });
};
