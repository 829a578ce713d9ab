declare const factoryType: unique symbol;

/** How an instance comes about from the instantiation parameters. Every alias has the type of one. */
export type Factory = (...parameters: never) => unknown;

// biome-ignore lint/suspicious/noConfusingVoidType: void is what an injectable without a parameter is declared with
export type FactoryOf<Instance, Parameter> = [Parameter] extends [void]
  ? () => Instance
  : undefined extends Parameter
    ? (parameter?: Parameter) => Instance
    : (parameter: Parameter) => Instance;

/** Whatever a container can give an instance for: an injectable, or a token that others register on. */
export interface Alias<AliasFactory extends Factory = Factory> {
  readonly id: string;
  readonly aliasType: "injectable" | "injectable2" | "injection-token" | "injection-token2";
  /** Only there for the compiler. */
  readonly [factoryType]?: AliasFactory;
}

/** The function from instantiation parameters to what injecting an alias gives. */
export type FactoryFor<SomeAlias extends Alias> =
  SomeAlias extends Alias<infer AliasFactory> ? AliasFactory : never;

/** The ids of the scopes that something is registered in, the outermost first. */
export type ScopeIds = readonly string[];

/** Something that can be registered, made by `getInjectable` or `getInjectable2`. */
export interface Injectable<InjectableFactory extends Factory = Factory>
  extends Alias<InjectableFactory> {
  readonly aliasType: "injectable" | "injectable2";
  readonly instantiate: (di: never, parameter: never) => unknown;
  readonly injectionToken?: Alias | ((context: { scopeIds: ScopeIds }) => Alias);
  readonly consumptions?: readonly Alias[];
  readonly lifecycle?: { readonly id: string };
  readonly transient?: boolean;
  readonly causesSideEffects?: boolean;
  readonly tags?: readonly unknown[];
  readonly maxCacheSize?: number;
}

/** One made by `getInjectable2`. */
export type Injectable2<InjectableFactory extends Factory = Factory> =
  Injectable<InjectableFactory> & { readonly aliasType: "injectable2" };

export const isInjectable = (value: unknown): value is Injectable => {
  const aliasType = (value as Injectable | null | undefined)?.aliasType;

  return aliasType === "injectable" || aliasType === "injectable2";
};
