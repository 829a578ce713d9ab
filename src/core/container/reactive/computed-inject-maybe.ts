import { computed, type IComputedValue } from "mobx";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { getInjectable, getInjectable2 } from "../injectable.ts";
import { type AnyToken, getInjectionToken, getInjectionToken2 } from "../injection-token.ts";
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

type Label = "computedInjectMaybe" | "computedInjectMaybeWithMeta";

const assertIsMaybe = (label: Label, token: Alias) => {
  const { aliasType, id, cardinality } = token as AnyToken;

  if (aliasType === "injection-token2" && cardinality !== "zero-or-one") {
    throw new Error(
      `Tried to ${label} "${id}", but its cardinality is "${cardinality}" instead of "zero-or-one".`,
    );
  }
};

const getMaybeInjectable = <Content>(
  id: string,
  label: Label,
  getContent: (contribution: WithMeta<unknown>) => Content,
) =>
  getInjectable({
    id,
    lifecycle: perInjection,
    instantiate: (di, injection: Injection) => {
      const contributions = di.inject(reactiveInstancesWithMetaInjectable, injection);

      return computed(() => {
        const [contribution, ...others] = contributions.get();

        if (contribution && others.length > 0) {
          const ids = [contribution, ...others].map(({ meta }) => `"${meta.id}"`).join(", ");

          throw new Error(
            `Tried to ${label} "${injection.injectionToken.id}", but more than one contribution was encountered: ${ids}`,
          );
        }

        return contribution && getContent(contribution);
      });
    },
  });

export const computedInjectMaybeInternalInjectable = getMaybeInjectable(
  "computed-inject-maybe-internal",
  "computedInjectMaybe",
  ({ instance }) => instance,
);

export const computedInjectMaybeWithMetaInternalInjectable = getMaybeInjectable(
  "computed-inject-maybe-with-meta-internal",
  "computedInjectMaybeWithMeta",
  (contribution) => contribution,
);

export const computedInjectMaybeInjectable = getInjectable({
  id: "computed-inject-maybe",
  injectionToken: computedInjectMaybeInjectionToken,
  instantiate:
    (di) =>
    (injectionToken, ...args) => {
      assertIsMaybe("computedInjectMaybe", injectionToken);

      return di.inject(computedInjectMaybeInternalInjectable, { injectionToken, args }) as never;
    },
});

export const computedInjectMaybeWithMetaInjectable = getInjectable({
  id: "computed-inject-maybe-with-meta",
  injectionToken: computedInjectMaybeWithMetaInjectionToken,
  instantiate:
    (di) =>
    (injectionToken, ...args) => {
      assertIsMaybe("computedInjectMaybeWithMeta", injectionToken);

      return di.inject(computedInjectMaybeWithMetaInternalInjectable, {
        injectionToken,
        args,
      }) as never;
    },
});

export const computedInjectMaybe2Injectable = getInjectable2({
  id: "computed-inject-maybe-2",
  injectionToken: computedInjectMaybe2InjectionToken,
  instantiate: (di) => {
    const getContribution = di.inject(computedInjectMaybeInternalInjectable);

    return (injectionToken) => {
      assertIsMaybe("computedInjectMaybe", injectionToken);

      return (...args) => getContribution({ injectionToken, args }).get() as never;
    };
  },
});

export const computedInjectMaybeWithMeta2Injectable = getInjectable2({
  id: "computed-inject-maybe-with-meta-2",
  injectionToken: computedInjectMaybeWithMeta2InjectionToken,
  instantiate: (di) => {
    const getContribution = di.inject(computedInjectMaybeWithMetaInternalInjectable);

    return (injectionToken) => {
      assertIsMaybe("computedInjectMaybeWithMeta", injectionToken);

      return (...args) => getContribution({ injectionToken, args }).get() as never;
    };
  },
});
