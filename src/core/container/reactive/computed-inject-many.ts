/*
 * Declares the tokens for injecting everything on a token reactively, with or without meta, and
 * pairs them with the injectables that do the work. `getBothForms` makes one bundle for the plain
 * lists and one for those with meta, and each bundle serves a token of either form.
 */
import type { IComputedValue } from "mobx";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { getInjectionToken, getInjectionToken2 } from "../injection-token.ts";
import { getBothForms } from "./both-forms.ts";
import {
  reactiveInstancesInjectable,
  reactiveInstancesWithMetaInjectable,
} from "./reactive-instances.ts";

/**
 * Instances come as they were made: a promise stays a promise in the list.
 */
export type ComputedInjectMany = <F extends Factory>(
  token: Alias<F>,
  ...args: Parameters<F>
) => IComputedValue<ReturnType<F>[]>;

/**
 * Gives everything that is registered on a token, as a value that follows registrations:
 *
 *     const items = di.inject(computedInjectManyInjectionToken)(menuItemInjectionToken);
 *     autorun(() => show(items.get()));
 */
export const computedInjectManyInjectionToken = getInjectionToken<ComputedInjectMany>({
  id: "computed-inject-many",
});

/**
 * Each entry is an `instance` with its `meta`, whose `id` tells which contribution it came from.
 */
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

/**
 * Cardinality "one" makes the registry refuse a second registration on this very token.
 */
export const computedInjectManyWithMeta2InjectionToken = getInjectionToken2<
  <F extends Factory>(token: Alias<F>) => (...args: Parameters<F>) => WithMeta<ReturnType<F>>[]
>({ id: "computed-inject-many-with-meta-2", cardinality: "one" })();

/**
 * No check is passed, so `noop` applies and tokens of every cardinality are accepted.
 */
export const computedInjectManyForms = getBothForms(
  reactiveInstancesInjectable,
  computedInjectManyInjectionToken,
  computedInjectMany2InjectionToken,
);

export const computedInjectManyWithMetaForms = getBothForms(
  reactiveInstancesWithMetaInjectable,
  computedInjectManyWithMetaInjectionToken,
  computedInjectManyWithMeta2InjectionToken,
);
