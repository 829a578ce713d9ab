import type { Alias, Factory, FactoryFor, Injectable, ScopeIds } from "./alias.ts";
import type { Registrable } from "./bunch.ts";
import type { AnyToken, Token } from "./injection-token.ts";

/** Tells which injectable an instance came from, by its id with those of its scopes. */
export type Meta = { readonly id: string };

export type WithMeta<Instance> = { readonly instance: Instance; readonly meta: Meta };

type Asking = {
  readonly hasRegistrations: (alias: Alias) => boolean;
  readonly getNumberOfRegistrations: (alias: Alias) => number;
  readonly getNumberOfInstances: () => Readonly<Record<string, number>>;
  readonly registeredInLocalScope: (alias: Alias) => boolean;
  readonly registeredInLocalScopeSubtree: (alias: Alias) => boolean;
};

export type Changing = {
  readonly register: (...items: readonly Registrable[]) => void;
  readonly deregister: (...items: readonly Registrable[]) => void;
  /** Throws away kept instances: all of them, or those whose key begins with the given parts. */
  readonly purge: (alias?: Alias, ...keyParts: readonly unknown[]) => void;
};

type Injecting = {
  /** The one instance. Fails unless there is exactly one registration. */
  readonly inject: <F extends Factory>(
    alias: Alias<F>,
    ...parameters: Parameters<F>
  ) => ReturnType<F>;
  readonly injectMany: <F extends Factory>(
    alias: Alias<F>,
    ...parameters: Parameters<F>
  ) => ReturnType<F>[];
  readonly injectWithMeta: <F extends Factory>(
    alias: Alias<F>,
    ...parameters: Parameters<F>
  ) => WithMeta<ReturnType<F>>;
  readonly injectManyWithMeta: <F extends Factory>(
    alias: Alias<F>,
    ...parameters: Parameters<F>
  ) => WithMeta<ReturnType<F>>[];
  /** A function that injects when it is called with the parameters. */
  readonly injectFactory: <F extends Factory>(alias: Alias<F>) => F;
};

/** How an injectable made by `getInjectable` reaches the container. What it registers is in its scope. */
export type Di = Injecting &
  Asking &
  Changing & {
    /** The ids of the scopes around the injectable, as one text. */
    readonly sourceNamespace: string | undefined;
  };

// A token that makes its specific tokens itself gives them types of their own, which the compiler
// can't tell from those of other tokens. The container checks those at run time.
type Consumable<Consumed extends AnyToken> =
  | Injectable
  | (Consumed extends Token<infer F> ? Token<F, (specifier: never) => unknown> : AnyToken)
  | ConsumedToken;

/** Says what is missing where an injectable injects a token that it doesn't declare. */
type ConsumedToken = AnyToken & { readonly isDeclaredInConsumptions: true };

type ManyOf<SomeAlias extends Alias, Instance = ReturnType<FactoryFor<SomeAlias>>> = (
  ...parameters: Parameters<FactoryFor<SomeAlias>>
) => Instance[];

/** How an injectable made by `getInjectable2` reaches the container: first the alias, then the parameters. */
export type Di2<Consumed extends AnyToken = AnyToken> = Asking &
  Changing & {
    readonly inject: <A extends Consumable<Consumed>>(alias: A) => FactoryFor<A>;
    readonly injectMany: <A extends Consumable<Consumed>>(alias: A) => ManyOf<A>;
    readonly injectWithMeta: <A extends Consumable<Consumed>>(
      alias: A,
    ) => (...parameters: Parameters<FactoryFor<A>>) => WithMeta<ReturnType<FactoryFor<A>>>;
    readonly injectManyWithMeta: <A extends Consumable<Consumed>>(
      alias: A,
    ) => ManyOf<A, WithMeta<ReturnType<FactoryFor<A>>>>;
    /** The instance, or nothing when nothing is registered. */
    readonly injectMaybe: <A extends Consumable<Consumed>>(
      alias: A,
    ) => (...parameters: Parameters<FactoryFor<A>>) => ReturnType<FactoryFor<A>> | undefined;
    readonly injectMaybeWithMeta: <A extends Consumable<Consumed>>(
      alias: A,
    ) => (
      ...parameters: Parameters<FactoryFor<A>>
    ) => WithMeta<ReturnType<FactoryFor<A>>> | undefined;
    readonly id: string;
    readonly scopeIds: ScopeIds;
    readonly scopedId: ScopeIds;
  };

/** The scope of what is registered in the container itself. */
export type RootScope = { readonly id: string; readonly aliasType: "container" };

export type Container = RootScope &
  Injecting &
  Asking &
  Changing & {
    readonly inject2: <F extends Factory>(alias: Alias<F>) => F;
    readonly injectMany2: <F extends Factory>(
      alias: Alias<F>,
    ) => (...parameters: Parameters<F>) => ReturnType<F>[];
    readonly injectWithMeta2: <F extends Factory>(
      alias: Alias<F>,
    ) => (...parameters: Parameters<F>) => WithMeta<ReturnType<F>>;
    readonly injectManyWithMeta2: <F extends Factory>(
      alias: Alias<F>,
    ) => (...parameters: Parameters<F>) => WithMeta<ReturnType<F>>[];
    readonly injectMaybe2: <F extends Factory>(
      alias: Alias<F>,
    ) => (...parameters: Parameters<F>) => ReturnType<F> | undefined;
    readonly injectMaybeWithMeta2: <F extends Factory>(
      alias: Alias<F>,
    ) => (...parameters: Parameters<F>) => WithMeta<ReturnType<F>> | undefined;
    /** Puts another `instantiate` in the place of the injectables' own, before they are first injected. */
    readonly override: <F extends Factory>(
      alias: Alias<F>,
      instantiate: (di: Di, ...parameters: Parameters<F>) => ReturnType<F>,
    ) => void;
    readonly override2: <F extends Factory>(alias: Alias<F>, instantiate: (di: Di2) => F) => void;
    /** As `override`, for an injectable that may be registered later. */
    readonly earlyOverride: <F extends Factory>(
      injectable: Injectable<F>,
      instantiate: (di: Di, ...parameters: Parameters<F>) => ReturnType<F>,
    ) => void;
    readonly earlyOverride2: <F extends Factory>(
      injectable: Injectable<F>,
      instantiate: (di: Di2) => F,
    ) => void;
    readonly unoverride: (alias: Alias) => void;
    /** Removes every override. */
    readonly reset: () => void;
    readonly permitSideEffects: (alias?: Alias) => void;
    readonly scopedPurge: (
      scope: Injectable | RootScope,
      alias?: Alias,
      ...keyParts: readonly unknown[]
    ) => void;
    /** Empties the container, but keeps overrides and permitted side effects. */
    readonly purgeAllButOverrides: () => void;
    readonly registeredInScopeOf: (scope: Injectable | RootScope, alias: Alias) => boolean;
    readonly registeredInSubtreeOf: (scope: Injectable | RootScope, alias: Alias) => boolean;
    /** Fails unless what is registered fits the cardinality of every consumed token. */
    readonly validate: () => void;
  };
