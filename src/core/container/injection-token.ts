import type { Alias, Factory, FactoryOf } from "./alias.ts";
import { CompositeMap } from "./composite-map.ts";

export type Cardinality = "one" | "zero-or-one" | "zero-or-many" | "one-or-many";

declare const specifierType: unique symbol;

/** A value that a token is specialised by. Its type can say what the specific token is about. */
export type TypedSpecifier<Type, Value = unknown> = Value & { readonly [specifierType]?: Type };

/** `getTypedSpecifier<Pod>()("pods")` is "pods" for the program, and about pods for the compiler. */
export const getTypedSpecifier =
  <Type>() =>
  <const Value>(value: Value) =>
    value as TypedSpecifier<Type, Value>;

type AnySpecialise = (specifier: never) => unknown;

/** A key that injectables are registered on. `InjectionToken` and `InjectionToken2` name its two forms. */
export interface Token<
  TokenFactory extends Factory = Factory,
  Specialise extends AnySpecialise = (specifier: unknown) => Token<TokenFactory>,
> extends Alias<TokenFactory> {
  readonly aliasType: "injection-token" | "injection-token2";
  /** The specific token for a specifier: the same one for equal specifiers, lists included. */
  readonly for: Specialise;
  readonly speciality?: unknown;
  readonly specificTokenOf?: AnyToken;
  readonly tags?: readonly unknown[];
  readonly abstract?: boolean;
  readonly cardinality?: Cardinality;
  readonly maxCacheSize?: number;
}

export type AnyToken = Token<Factory, AnySpecialise>;

/** A token whose injectables give an `Instance`, made for a `Parameter` when there is one. */
export type InjectionToken<
  Instance,
  Parameter = void,
  Specialise extends AnySpecialise = (specifier: unknown) => InjectionToken<Instance, Parameter>,
> = Token<FactoryOf<Instance, Parameter>, Specialise>;

/** A token whose injectables give the factory's result for the factory's parameters. */
export type InjectionToken2<
  TokenFactory extends Factory,
  TokenCardinality extends Cardinality = Cardinality,
  Specialise extends AnySpecialise = (
    specifier: unknown,
  ) => InjectionToken2<TokenFactory, TokenCardinality>,
> = Token<TokenFactory, Specialise> & {
  readonly aliasType: "injection-token2";
  readonly cardinality: TokenCardinality;
};

type TokenOptions = {
  readonly id: string;
  /** The specifier that this token stands for, when it is the specific token of another. */
  readonly speciality?: unknown;
  readonly tags?: readonly unknown[];
  /** Nothing can be registered on the token itself, only on its specific tokens. */
  readonly abstract?: boolean;
  /** Bounds the instances that each injectable of this token keeps, unless it says so itself. */
  readonly maxCacheSize?: number;
  /** Becomes the token: a component can so be rendered and injected alike. */
  readonly target?: object;
};

/**
 * Declares a token whose injectables give an `Instance`:
 *
 *     export const menuItemInjectionToken = getInjectionToken<MenuItem>({ id: "menu-item" });
 */
export const getInjectionToken = <
  Instance,
  Parameter = void,
  Specialise extends AnySpecialise = (specifier: unknown) => InjectionToken<Instance, Parameter>,
>({
  specificInjectionTokenFactory,
  ...options
}: TokenOptions & { readonly specificInjectionTokenFactory?: Specialise }) =>
  createToken("injection-token", options, specificInjectionTokenFactory) as InjectionToken<
    Instance,
    Parameter,
    Specialise
  >;

type Token2Maker<TokenFactory extends Factory, TokenCardinality extends Cardinality> = {
  (): InjectionToken2<TokenFactory, TokenCardinality>;
  /** With a function that makes the specific token for a specifier. */
  <Specialise extends AnySpecialise>(
    specificInjectionTokenFactory: Specialise,
  ): InjectionToken2<TokenFactory, TokenCardinality, Specialise>;
};

type TokenOptions2<TokenCardinality extends Cardinality> = TokenOptions & {
  readonly cardinality: TokenCardinality;
};

// One signature for each cardinality, since nobody can write one type parameter and leave another to
// the compiler.
type GetInjectionToken2 = {
  <F extends Factory>(options: TokenOptions2<"one">): Token2Maker<F, "one">;
  <F extends Factory>(options: TokenOptions2<"zero-or-one">): Token2Maker<F, "zero-or-one">;
  <F extends Factory>(options: TokenOptions2<"zero-or-many">): Token2Maker<F, "zero-or-many">;
  <F extends Factory>(options: TokenOptions2<"one-or-many">): Token2Maker<F, "one-or-many">;
};

/**
 * Declares a token by the function that makes its instances, and by how many may be registered:
 *
 *     export const getPodsInjectionToken = getInjectionToken2<(clusterId: string) => Pods>({
 *       id: "get-pods",
 *       cardinality: "one",
 *     })();
 */
export const getInjectionToken2 = ((options: TokenOptions2<Cardinality>) =>
  (specificInjectionTokenFactory?: AnySpecialise) =>
    createToken("injection-token2", options, specificInjectionTokenFactory)) as GetInjectionToken2;

/**
 * Declares the token of a service, which is there once:
 *
 *     export const copyTextInjectionToken = getServiceInjectionToken<(text: string) => void>("copy-text");
 */
export const getServiceInjectionToken = <Service>(id: string) =>
  getInjectionToken2<() => Service>({ id, cardinality: "one" })();

export const isInjectionToken = (value: unknown): value is AnyToken => {
  const aliasType = (value as AnyToken | null | undefined)?.aliasType;

  return aliasType === "injection-token" || aliasType === "injection-token2";
};

type Mutable<Type> = { -readonly [Key in keyof Type]: Type[Key] };

const createToken = (
  aliasType: AnyToken["aliasType"],
  { target = {}, ...options }: TokenOptions,
  specificInjectionTokenFactory?: AnySpecialise,
): AnyToken => {
  // Made for the first of them: few of thousands of tokens have any.
  let specificTokens: CompositeMap<AnyToken> | undefined;

  const createSpecificToken = specificInjectionTokenFactory
    ? (specificInjectionTokenFactory as (specifier: unknown) => AnyToken)
    : (specifier: unknown) =>
        createToken(aliasType, {
          ...options,
          id: `${options.id}/${textOf(specifier)}`,
          speciality: specifier,
          abstract: false,
        });

  const token: AnyToken = Object.assign(target, options, {
    aliasType,
    for: (specifier: unknown) => {
      const key = Array.isArray(specifier) ? [isList, ...specifier] : [specifier];
      const existing = specificTokens?.get(key);

      if (existing) {
        return existing;
      }

      const specificToken = createSpecificToken(specifier) as Mutable<AnyToken>;
      specificToken.specificTokenOf = token;
      specificTokens ??= new CompositeMap();
      specificTokens.set(key, specificToken);

      return specificToken;
    },
  });

  return token;
};

// Sets the key of a list with one element apart from that of the element.
const isList = Symbol("list");

const textOf = (specifier: unknown): string => {
  if (Array.isArray(specifier)) {
    return specifier.map(textOf).join(":");
  }

  const id = (specifier as { id?: unknown } | null | undefined)?.id;

  return String(typeof id === "string" ? id : specifier);
};

/** The token itself, the one it is a specific token of, and so on up to the base. */
export const getAncestors = (token: AnyToken | undefined): readonly AnyToken[] => {
  const ancestors: AnyToken[] = [];

  for (let ancestor = token; ancestor; ancestor = ancestor.specificTokenOf) {
    ancestors.push(ancestor);
  }

  return ancestors;
};
