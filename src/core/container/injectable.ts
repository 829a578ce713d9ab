import type { Factory, FactoryOf, Injectable, Injectable2, ScopeIds } from "./alias.ts";
import type { CompositeKey } from "./composite-map.ts";
import type { Di, Di2 } from "./di.ts";
import type { AnyToken, Token } from "./injection-token.ts";

/** One instance for the container, a new one at every injection, or one for each key. */
export const lifecycleEnum = {
  singleton: { id: "singleton" },
  transient: { id: "transient" },
  keyedSingleton: <Parameter>(options: {
    readonly getInstanceKey: (di: Di, parameter: Parameter) => unknown;
  }) => ({ id: "keyed-singleton", ...options }) as const,
} as const;

/** One instance for each instantiation parameter: the usual way to have one for each cluster id. */
export const getKeyedSingletonLifecycle = <Parameter>() =>
  lifecycleEnum.keyedSingleton({ getInstanceKey: (_di: Di, parameter: Parameter) => parameter });

/** One instance for each combination of some fields of the instantiation parameter. */
export const getKeyedSingletonLifecycleForObject =
  <Parameter extends object>() =>
  (...fields: readonly (keyof Parameter)[]) =>
  () =>
    lifecycleEnum.keyedSingleton({
      getInstanceKey: (_di: Di, parameter: Parameter) =>
        getKeyedSingletonCompositeKey(...fields.map((field) => parameter[field])),
    });

export type KeyedSingletonCompositeKey = { readonly [isCompositeKey]: CompositeKey };

const isCompositeKey = Symbol("composite-key");

/** An instance key whose parts are compared each by itself. */
export const getKeyedSingletonCompositeKey = (
  ...parts: CompositeKey
): KeyedSingletonCompositeKey => ({ [isCompositeKey]: parts });

export const getKeyParts = (key: unknown): CompositeKey =>
  (key as KeyedSingletonCompositeKey | null | undefined)?.[isCompositeKey] ?? [key];

type InjectableOptions = {
  /** Unique within the scope that it is registered in. */
  readonly id: string;
  /** Can't be injected while the container prevents side effects. */
  readonly causesSideEffects?: boolean;
  /** What decorators may aim at. */
  readonly tags?: readonly unknown[];
  /** Bounds the instances that are kept for different parameters. */
  readonly maxCacheSize?: number;
};

export type TokenOrForScope<SomeToken> =
  SomeToken | ((context: { scopeIds: ScopeIds }) => SomeToken);

/**
 * An injectable whose `instantiate` makes the instance, for a parameter when it takes one:
 *
 *     export const openPodInjectable = getInjectable({
 *       id: "open-pod",
 *       instantiate: (di) => {
 *         const navigate = di.inject(navigateInjectionToken);
 *
 *         return (pod: Pod) => navigate(pod.selfLink);
 *       },
 *     });
 */
export const getInjectable = <
  Instance extends TokenInstance,
  Parameter = void,
  TokenInstance = Instance,
>(
  options: InjectableOptions & {
    readonly instantiate: (di: Di, parameter: Parameter) => Instance;
    readonly injectionToken?: TokenOrForScope<
      Token<(parameter: Parameter) => TokenInstance, (specifier: never) => unknown>
    >;
    readonly lifecycle?:
      | { readonly id: "singleton" | "transient" }
      | {
          readonly id: "keyed-singleton";
          readonly getInstanceKey: (di: Di, parameter: Parameter) => unknown;
        };
  },
): Injectable<FactoryOf<TokenInstance, Parameter>> =>
  ({ ...options, aliasType: "injectable" }) as Injectable<FactoryOf<TokenInstance, Parameter>>;

/**
 * An injectable whose `instantiate` gives a factory. There is one instance for each list of parameters.
 * What it injects comes as a factory, too: `di.inject(openPodInjectable)()` is what the other form has as
 * `di.inject(openPodInjectable)`. It reaches only the tokens that it declares as `consumptions`:
 *
 *     export const podTitleInjectable = getInjectable2({
 *       id: "pod-title",
 *       consumptions: [podStoreInjectionToken],
 *       instantiate: (di) => {
 *         const getPodStore = di.inject(podStoreInjectionToken);
 *
 *         return (clusterId: string) => computed(() => `${getPodStore(clusterId).items.length} pods`);
 *       },
 *     });
 */
export const getInjectable2 = <
  InstanceFactory extends TokenFactory,
  TokenFactory extends Factory = InstanceFactory,
  const Consumptions extends readonly AnyToken[] = readonly [],
>(
  options: InjectableOptions & {
    readonly instantiate: (di: Di2<Consumptions[number]>) => InstanceFactory;
    readonly injectionToken?: TokenOrForScope<Token<TokenFactory, (specifier: never) => unknown>>;
    readonly consumptions?: Consumptions;
    /** Makes a new instance at every injection. */
    readonly transient?: boolean;
  },
): Injectable2<TokenFactory> =>
  ({ ...options, aliasType: "injectable2" }) as unknown as Injectable2<TokenFactory>;

/**
 * The injectable of a service, which is there once:
 *
 *     export const copyTextInjectable = provide(copyTextInjectionToken, (di) => (text) => …);
 */
export const provide = <Instance, Parameter>(
  injectionToken: Token<(parameter: Parameter) => Instance, (specifier: never) => unknown>,
  instantiate: (di: Di, parameter: Parameter) => NoInfer<Instance>,
): Injectable<FactoryOf<Instance, Parameter>> =>
  getInjectable({ id: injectionToken.id, injectionToken, instantiate } as never);

/** An injectable that has no token, such as what only its own package injects. */
export const make = <Instance, Parameter = void>(
  id: string,
  instantiate: (di: Di, parameter: Parameter) => Instance,
): Injectable<FactoryOf<Instance, Parameter>> => getInjectable({ id, instantiate });
