/*
 * Builds the objects through which code reaches a container. Each builder closes over the
 * operations and the source, so callers pass only aliases and parameters, and the operations that
 * depend on who asks still learn it. The first form takes the alias and the parameters in one
 * call. The second form takes them in two, and checks the declared consumptions as soon as it has
 * the alias. The objects keep no instances or registrations of their own: every answer comes from
 * the operations or from the source.
 */
import type { Alias } from "./alias.ts";
import type { Registrable } from "./bunch.ts";
import type { Di, Di2, WithMeta } from "./di.ts";
import { type AnyToken, getAncestors, isInjectionToken } from "./injection-token.ts";
import { getScopedId, getScopeIds, type Registration } from "./registry.ts";

/**
 * The operations of a container for whoever asks. `source` is who asks: nothing stands for the container
 * itself.
 */
export type Operations = {
  readonly injectWithMeta: (
    source: Registration | undefined,
    alias: Alias,
    parameters: readonly unknown[],
  ) => WithMeta<unknown>;
  readonly inject: (
    source: Registration | undefined,
    alias: Alias,
    parameters: readonly unknown[],
  ) => unknown;
  /**
   * Takes no source, unlike the single injections, so the result cannot depend on who asks.
   */
  readonly injectManyWithMeta: (
    alias: Alias,
    parameters: readonly unknown[],
  ) => WithMeta<unknown>[];
  readonly injectMany: (alias: Alias, parameters: readonly unknown[]) => unknown[];
  readonly register: (source: Registration | undefined, items: readonly Registrable[]) => void;
  readonly deregister: (items: readonly Registrable[]) => void;
  /**
   * Without an alias the key parts are empty too, since they can only follow an alias in the call.
   */
  readonly purge: (
    source: Registration | undefined,
    alias: Alias | undefined,
    keyParts: readonly unknown[],
  ) => void;
  readonly getNumberOfRegistrations: (alias: Alias) => number;
  readonly getNumberOfInstances: () => Readonly<Record<string, number>>;
  readonly isRegisteredIn: (source: Registration | undefined, alias: Alias) => boolean;
  readonly isRegisteredBelow: (source: Registration | undefined, alias: Alias) => boolean;
};

/**
 * What both forms have in common. Registering, purging and the two scope questions act for the
 * source; deregistering and counting do not depend on it.
 */
const createCommonDi = (operations: Operations, source: Registration | undefined) => ({
  register: (...items: readonly Registrable[]) => operations.register(source, items),
  deregister: (...items: readonly Registrable[]) => operations.deregister(items),
  purge: (alias?: Alias, ...keyParts: readonly unknown[]) =>
    operations.purge(source, alias, keyParts),
  hasRegistrations: (alias: Alias) => operations.getNumberOfRegistrations(alias) > 0,
  getNumberOfRegistrations: operations.getNumberOfRegistrations,
  getNumberOfInstances: operations.getNumberOfInstances,
  registeredInLocalScope: (alias: Alias) => operations.isRegisteredIn(source, alias),
  registeredInLocalScopeSubtree: (alias: Alias) => operations.isRegisteredBelow(source, alias),
});

/**
 * Without a source, `sourceNamespace` is undefined, as it is for a source without a scope.
 */
export const createDi = (operations: Operations, source: Registration | undefined) => {
  const inject = (alias: Alias, ...parameters: readonly unknown[]) =>
    operations.inject(source, alias, parameters);

  return {
    ...createCommonDi(operations, source),
    inject,
    injectMany: (alias: Alias, ...parameters: readonly unknown[]) =>
      operations.injectMany(alias, parameters),
    injectWithMeta: (alias: Alias, ...parameters: readonly unknown[]) =>
      operations.injectWithMeta(source, alias, parameters),
    injectManyWithMeta: (alias: Alias, ...parameters: readonly unknown[]) =>
      operations.injectManyWithMeta(alias, parameters),
    // Nothing is injected when the factory is made. Each call of it injects with its own
    // parameters, under the same source.
    injectFactory:
      (alias: Alias) =>
      (...parameters: readonly unknown[]) =>
        inject(alias, ...parameters),
    sourceNamespace: source?.scope?.id,
  } as Di;
};

/** Injects by the second form: first the alias, then the parameters. */
export const createInjecting2 = (operations: Operations, source: Registration | undefined) => {
  // Splits an injection into two calls. Whatever goes through here is checked against the source's
  // consumptions, even the operations for many, which are never told the source.
  const curried =
    <Result>(inject: (alias: Alias, parameters: readonly unknown[]) => Result) =>
    (alias: Alias) => {
      // Must stay outside the returned function: an undeclared alias then fails where it is named,
      // even if the injecting function is never called.
      assertIsConsumed(source, alias);

      return (...parameters: readonly unknown[]) => inject(alias, parameters);
    };

  // Can be handed over as it is, because its arguments already are the alias and the parameters.
  const injectMany = curried(operations.injectMany);
  const injectManyWithMeta = curried(operations.injectManyWithMeta);

  return {
    inject: curried((alias, parameters) => operations.inject(source, alias, parameters)),
    injectMany,
    injectWithMeta: curried((alias, parameters) =>
      operations.injectWithMeta(source, alias, parameters),
    ),
    injectManyWithMeta,
    // `injectMany(alias)` is evaluated before `firstOf` runs, so an undeclared consumption is
    // reported before an unsuitable cardinality.
    injectMaybe: (alias: Alias) => firstOf(alias, injectMany(alias)),
    injectMaybeWithMeta: (alias: Alias) => firstOf(alias, injectManyWithMeta(alias)),
  };
};

/**
 * Needs a source, because `id` and the scopes are read from it. The cast goes through `unknown`,
 * so the compiler does not notice when a member of `Di2` is absent here: keep the two in step by
 * hand.
 */
export const createDi2 = (operations: Operations, source: Registration): Di2 =>
  ({
    ...createCommonDi(operations, source),
    ...createInjecting2(operations, source),
    id: source.injectable.id,
    // A getter works the scopes out at each reading. Spreading this object into another would read
    // it once and keep that value.
    get scopeIds() {
      return getScopeIds(source);
    },
    get scopedId() {
      return getScopedId(source);
    },
  }) as unknown as Di2;

/** The first of many, for an alias that has one registration at most. */
const firstOf = <Instance>(
  alias: Alias,
  injectMany: (...parameters: readonly unknown[]) => Instance[],
) => {
  // The cast is for reading only: an alias that is no token may have no cardinality, which is why
  // the form is checked as well.
  const { cardinality } = alias as AnyToken;

  // Only tokens of the second form are held to this. One with "one-or-many" fails here, while
  // injectables and tokens of the first form pass.
  if (alias.aliasType === "injection-token2" && cardinality !== "zero-or-one") {
    throw new Error(
      `Tried to inject at most one instance of "${alias.id}", but its cardinality is "${cardinality}" instead of "zero-or-one".`,
    );
  }

  // An empty list gives undefined, which is how the caller learns that nothing is registered.
  return (...parameters: readonly unknown[]) => injectMany(...parameters).at(0);
};

/** Only injectables of the second form declare what they consume. */
const assertIsConsumed = (source: Registration | undefined, alias: Alias) => {
  // Passes when the container itself asks, when the source is of the first form, or when the alias
  // is an injectable and no token. Otherwise one declared token among the ancestors is enough, so
  // a token can be declared in place of those derived from it. Consumptions left out count as
  // none, so any token fails then.
  if (
    source?.injectable.aliasType === "injectable2" &&
    isInjectionToken(alias) &&
    !getAncestors(alias).some((token) => source.injectable.consumptions?.includes(token))
  ) {
    throw new Error(
      `Tried to inject "${alias.id}" into "${source.id}", but "${source.id}" does not declare it in its consumptions.`,
    );
  }
};
