/*
 * Gives the single contribution of a token, or `undefined`, as a computed value on top of the
 * reactive list with meta. `getMaybeInjectable` takes the first entry and throws if there are
 * more, while `getBothForms` puts a check of the token's cardinality in front. The plain variant
 * and the one with meta differ only in what they take from the entry and in the label of their
 * errors.
 */
import { computed, type IComputedValue } from "mobx";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { getInjectable } from "../injectable.ts";
import { type AnyToken, getInjectionToken, getInjectionToken2 } from "../injection-token.ts";
import { getBothForms } from "./both-forms.ts";
import {
  type Injection,
  perInjection,
  reactiveInstancesWithMetaInjectable,
} from "./reactive-instances.ts";

/** Gives the one instance that is registered on a token, or nothing, and follows registrations. */
export const computedInjectMaybeInjectionToken = getInjectionToken<
  <F extends Factory>(
    token: Alias<F>,
    ...args: Parameters<F>
  ) => IComputedValue<ReturnType<F> | undefined>
>({ id: "computed-inject-maybe" });

export const computedInjectMaybeWithMetaInjectionToken = getInjectionToken<
  <F extends Factory>(
    token: Alias<F>,
    ...args: Parameters<F>
  ) => IComputedValue<WithMeta<ReturnType<F>> | undefined>
>({ id: "computed-inject-maybe-with-meta" });

/** The same for injectables of the second form: the function given reads the current instance. */
export const computedInjectMaybe2InjectionToken = getInjectionToken2<
  <F extends Factory>(token: Alias<F>) => (...args: Parameters<F>) => ReturnType<F> | undefined
>({ id: "computed-inject-maybe-2", cardinality: "one" })();

export const computedInjectMaybeWithMeta2InjectionToken = getInjectionToken2<
  <F extends Factory>(
    token: Alias<F>,
  ) => (...args: Parameters<F>) => WithMeta<ReturnType<F>> | undefined
>({ id: "computed-inject-maybe-with-meta-2", cardinality: "one" })();

const getMaybeInjectable = (
  id: string,
  label: string,
  getContent: (contribution: WithMeta<unknown>) => unknown,
) =>
  getInjectable({
    id,
    lifecycle: perInjection,
    // The injection is passed on unchanged, so its key also finds the list that other readers of
    // the same token and arguments use.
    instantiate: (di, injection: Injection) => {
      const contributions = di.inject(reactiveInstancesWithMetaInjectable, injection);

      // The count is checked at each computation and not once: the error appears when a second
      // contribution is registered and goes when only one is left.
      return computed(() => {
        // The list with meta serves the plain variant too, because the error needs the ids. With
        // "first" and "second" registered, `others` has one entry and the message ends in
        // `"first", "second"`.
        const [contribution, ...others] = contributions.get();

        if (contribution && others.length > 0) {
          const ids = [contribution, ...others].map(({ meta }) => `"${meta.id}"`).join(", ");

          throw new Error(
            `Tried to ${label} "${injection.injectionToken.id}", but more than one contribution was encountered: ${ids}`,
          );
        }

        // `contribution` is the wrapper and not the instance, so an instance such as `0` or an
        // empty string is still given.
        return contribution && getContent(contribution);
      });
    },
  });

/**
 * Only tokens of the second form are checked for cardinality. Anything else passes here and fails
 * at reading, if it then has more than one contribution.
 */
const assertIsMaybeFor = (label: string) => (token: Alias) => {
  const { aliasType, id, cardinality } = token as AnyToken;

  // Even "one" is refused, although it also allows at most one registration.
  if (aliasType === "injection-token2" && cardinality !== "zero-or-one") {
    throw new Error(
      `Tried to ${label} "${id}", but its cardinality is "${cardinality}" instead of "zero-or-one".`,
    );
  }
};

export const computedInjectMaybeInternalInjectable = getMaybeInjectable(
  "computed-inject-maybe-internal",
  "computedInjectMaybe",
  ({ instance }) => instance,
);

export const computedInjectMaybeForms = getBothForms(
  computedInjectMaybeInternalInjectable,
  computedInjectMaybeInjectionToken,
  computedInjectMaybe2InjectionToken,
  assertIsMaybeFor("computedInjectMaybe"),
);

/**
 * Gives the wrapper whole, so its callers get `instance` and `meta` together.
 */
export const computedInjectMaybeWithMetaInternalInjectable = getMaybeInjectable(
  "computed-inject-maybe-with-meta-internal",
  "computedInjectMaybeWithMeta",
  (contribution) => contribution,
);

export const computedInjectMaybeWithMetaForms = getBothForms(
  computedInjectMaybeWithMetaInternalInjectable,
  computedInjectMaybeWithMetaInjectionToken,
  computedInjectMaybeWithMeta2InjectionToken,
  assertIsMaybeFor("computedInjectMaybeWithMeta"),
);
