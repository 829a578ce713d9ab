import { isEqual } from "es-toolkit";
import { comparer, type IObservableValue, observable, observe, runInAction } from "mobx";
import { type Injectable, isInjectable } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { cloneDeeply } from "#core/utilities/reactive/plain-data.ts";
import { isDefined } from "#core/utilities/values/defined.ts";

/** How the file holds a preference. */
export type PreferenceDescriptor = {
  readonly fromStorage: (raw: unknown) => void;
  /** Nothing while the preference is at its default. */
  readonly toStorage: () => unknown;
};

/**
 * Declares a preference: `state` is an observable box that starts with the default. The default and the
 * test of stored values may be injectables that give them:
 *
 *     const openAtLogin = getPreferenceInjectables("open-at-login", false, { isRawValid: isBoolean });
 */
export const getPreferenceInjectables = <Value>(
  id: string,
  defaultValue: Value | Injectable<() => Value>,
  {
    isRawValid = () => true,
    normalizeValidRaw = (raw) => raw as Value,
  }: {
    readonly isRawValid?: ((raw: unknown) => boolean) | Injectable<() => (raw: unknown) => boolean>;
    readonly normalizeValidRaw?: (raw: unknown) => Value;
  } = {},
) => {
  const defaultValueInjectable = getInjectable({
    id: `${id}-default-value`,
    instantiate: (di) => (isInjectable(defaultValue) ? di.inject(defaultValue) : defaultValue),
  });

  const state = getInjectable({
    id,
    instantiate: (di): IObservableValue<Value> =>
      // Every change of the file sets all preferences, most of them to what they were.
      observable.box(di.inject(defaultValueInjectable) as Value, {
        deep: false,
        equals: comparer.structural,
      }),
  });

  const descriptor = getInjectable({
    id: `${id}-descriptor`,
    instantiate: (di): PreferenceDescriptor => {
      const box = di.inject(state);
      const initial = di.inject(defaultValueInjectable) as Value;
      const isValid = isInjectable(isRawValid) ? di.inject(isRawValid) : isRawValid;
      // A newer version may know what to do with it. It stays until the user sets something else.
      const unreadable = observable.box<unknown>(undefined, { deep: false });
      observe(box, () => unreadable.set(undefined));

      return {
        fromStorage: (raw) =>
          runInAction(() => {
            const isReadable = !isDefined(raw) || isValid(raw);
            box.set(isDefined(raw) && isReadable ? normalizeValidRaw(raw) : initial);
            unreadable.set(isReadable ? undefined : raw);
          }),
        toStorage: () => {
          const value = cloneDeeply(box.get());

          return isEqual(value, initial) ? unreadable.get() : value;
        },
      };
    },
  });

  return getInjectableBunch({ defaultValue: defaultValueInjectable, state, descriptor });
};
