import type { IComputedValue } from "mobx";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { getInjectable, getInjectable2 } from "../injectable.ts";
import { getInjectionToken, getInjectionToken2 } from "../injection-token.ts";
import {
  reactiveInstancesInjectable,
  reactiveInstancesWithMetaInjectable,
} from "./reactive-instances.ts";

/**
 * Gives everything that is registered on a token, as a value that follows registrations:
 *
 *     const items = di.inject(computedInjectManyInjectionToken)(menuItemInjectionToken);
 *     autorun(() => show(items.get()));
 */
export const computedInjectManyInjectionToken = getInjectionToken<
  <F extends Factory>(token: Alias<F>, ...args: Parameters<F>) => IComputedValue<ReturnType<F>[]>
>({ id: "computed-inject-many" });

export const computedInjectManyWithMetaInjectionToken = getInjectionToken<
  <F extends Factory>(
    token: Alias<F>,
    ...args: Parameters<F>
  ) => IComputedValue<WithMeta<ReturnType<F>>[]>
>({ id: "computed-inject-many-with-meta" });

/** The same for injectables of the second form: the function given reads the current instances. */
export const computedInjectMany2InjectionToken = getInjectionToken2<
  <F extends Factory>(token: Alias<F>) => (...args: Parameters<F>) => ReturnType<F>[]
>({ id: "computed-inject-many-2", cardinality: "one" })();

export const computedInjectManyWithMeta2InjectionToken = getInjectionToken2<
  <F extends Factory>(token: Alias<F>) => (...args: Parameters<F>) => WithMeta<ReturnType<F>>[]
>({ id: "computed-inject-many-with-meta-2", cardinality: "one" })();

export const computedInjectManyInjectable = getInjectable({
  id: "computed-inject-many",
  injectionToken: computedInjectManyInjectionToken,
  instantiate:
    (di) =>
    (injectionToken, ...args) =>
      di.inject(reactiveInstancesInjectable, { injectionToken, args }) as never,
});

export const computedInjectManyWithMetaInjectable = getInjectable({
  id: "computed-inject-many-with-meta",
  injectionToken: computedInjectManyWithMetaInjectionToken,
  instantiate:
    (di) =>
    (injectionToken, ...args) =>
      di.inject(reactiveInstancesWithMetaInjectable, { injectionToken, args }) as never,
});

export const computedInjectMany2Injectable = getInjectable2({
  id: "computed-inject-many-2",
  injectionToken: computedInjectMany2InjectionToken,
  instantiate: (di) => {
    const getInstances = di.inject(reactiveInstancesInjectable);

    return (injectionToken) =>
      (...args) =>
        getInstances({ injectionToken, args }).get() as never;
  },
});

export const computedInjectManyWithMeta2Injectable = getInjectable2({
  id: "computed-inject-many-with-meta-2",
  injectionToken: computedInjectManyWithMeta2InjectionToken,
  instantiate: (di) => {
    const getInstances = di.inject(reactiveInstancesWithMetaInjectable);

    return (injectionToken) =>
      (...args) =>
        getInstances({ injectionToken, args }).get() as never;
  },
});
