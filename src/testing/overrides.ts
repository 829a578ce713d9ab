import { type Mock, vi } from "vitest";
import type { Alias, Factory, Injectable } from "#core/container/alias.ts";
import type { Container } from "#core/container/di.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { isInjectionToken } from "#core/container/injection-token.ts";
import { isPromise } from "#core/utilities/promises/promises.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import { type AsyncFunction, asyncFn } from "./async-function.ts";

/** The function that an alias gives, or gives a promise of. */
type FunctionOf<F extends Factory> =
  Awaited<ReturnType<F>> extends infer Instance extends AnyFunction ? Instance : AnyFunction;

/** What gives the instances of an alias by their parameters, in the place of whatever is registered for it. */
const substituteFactory = <F extends Factory>(
  di: Container,
  target: Alias<F>,
  getInstance: (...parameters: Parameters<F>) => ReturnType<F>,
): void => {
  const instantiate = (_di: unknown, ...parameters: Parameters<F>) => getInstance(...parameters);

  if (di.hasRegistrations(target)) {
    di.override(target, instantiate);
  } else if (isInjectionToken(target)) {
    di.register(
      getInjectable2({
        id: `mocked-impl-for-${target.id}`,
        injectionToken: target as never,
        instantiate: () => getInstance,
      }),
    );
  } else {
    di.earlyOverride(target as Injectable<F>, instantiate);
  }
};

/** Lets a container give this instance for an alias, whether or not anything is registered for it. */
export const substitute = <F extends Factory>(
  di: Container,
  target: Alias<F>,
  instance: ReturnType<F>,
): void => substituteFactory(di, target, () => instance);

const substituteFunction = <F extends Factory, Recording>(
  di: Container,
  target: Alias<F>,
  recording: Recording,
  isAsync: boolean,
) => {
  substitute(di, target, (isAsync ? Promise.resolve(recording) : recording) as ReturnType<F>);

  return recording;
};

/**
 * Puts a function that records its calls in the place of an injectable function:
 *
 *     const openLink = getOverrideOf(di, openLinkInjectionToken);
 *     …
 *     expect(openLink).toHaveBeenCalledWith("https://example.com");
 *
 * `isAsync` is for an injectable that gives a promise of its function.
 */
export const getOverrideOf = <F extends Factory>(
  di: Container,
  target: Alias<F>,
  isAsync = false,
): Mock<FunctionOf<F>> => substituteFunction(di, target, vi.fn<FunctionOf<F>>(), isAsync);

/** As `getOverrideOf`, with a function whose calls stay pending until the test settles them. */
export const getAsyncOverrideOf = <F extends Factory>(
  di: Container,
  target: Alias<F>,
  isAsync = false,
): AsyncFunction<FunctionOf<F>> =>
  substituteFunction(di, target, asyncFn<FunctionOf<F>>(), isAsync);

/** As `getOverrideOf`, with a function that fails until the test says what it does. */
export const getStrictOverrideOf = <F extends Factory>(
  di: Container,
  target: Alias<F>,
): Mock<FunctionOf<F>> => {
  const name = isInjectionToken(target) ? `(${target.id})` : `"${target.id}"`;

  const fail = (...parameters: readonly unknown[]) => {
    const message = `Tried to call override of ${name} without specifying as mock return value or similar`;
    console.error(message, { parameters });
    throw new Error(message);
  };

  return substituteFunction(di, target, vi.fn(fail as unknown as FunctionOf<F>), false);
};

/** The function that an alias gives for parameters, called with those parameters first. */
type FunctionWithParameters<F extends Factory> = (
  ...args: [...Parameters<F>, ...Parameters<FunctionOf<F>>]
) => ReturnType<FunctionOf<F>>;

const substituteWithParameters = <F extends Factory, Recording extends AnyFunction>(
  di: Container,
  target: Alias<F>,
  recording: Recording,
) => {
  const getInstance = (...parameters: Parameters<F>) => recording.bind(undefined, ...parameters);
  substituteFactory(di, target, getInstance as AnyFunction);

  return recording;
};

/**
 * As `getOverrideOf`, for functions that are injected with parameters. Those come first in each call:
 *
 *     const readLogs = getOverrideWithParamsOf(di, readLogsOfPodInjectionToken);
 *     …
 *     expect(readLogs).toHaveBeenCalledWith("some-pod", { lines: 10 });
 */
export const getOverrideWithParamsOf = <F extends Factory>(
  di: Container,
  target: Alias<F>,
): Mock<FunctionWithParameters<F>> =>
  substituteWithParameters(di, target, vi.fn<FunctionWithParameters<F>>());

/** The same, with calls that stay pending until the test settles them. */
export const getAsyncOverrideWithParamsOf = <F extends Factory>(
  di: Container,
  target: Alias<F>,
): AsyncFunction<FunctionWithParameters<F>> =>
  substituteWithParameters(di, target, asyncFn<FunctionWithParameters<F>>());

/** Lets the test settle the asynchronous instances of an injectable, each asked for by its parameter. */
export const getAsyncFactoryOverrideOf = <F extends AnyFunction>(
  di: Container,
  target: Alias<F>,
): AsyncFunction<F> => {
  if (isInjectionToken(target) && !di.hasRegistrations(target)) {
    throw new Error(
      "Overriding an injection token which is does not have a backing registration as a async factory is not supported",
    );
  }

  const factory = asyncFn<F>();
  substituteFactory(di, target, factory);

  return factory;
};

/** Lets something stand between an injectable and those who are given its instances. */
const decorateFactory = (
  di: Container,
  id: string,
  injectable: Injectable,
  decorate: (factory: AnyFunction) => AnyFunction,
) =>
  di.register(
    getInjectable2({
      id,
      injectionToken: instantiationDecoratorToken.for(injectable),
      instantiate: () => () => (instantiate: AnyFunction) =>
        injectable.aliasType === "injectable2"
          ? (scopedDi: unknown) => decorate(instantiate(scopedDi))
          : (scopedDi: unknown, ...parameters: readonly unknown[]) =>
              decorate(instantiate.bind(undefined, scopedDi))(...parameters),
    } as never),
  );

/** Records the calls of an injectable function, which still does its work. */
export const getSpyOf = <F extends Factory>(
  di: Container,
  injectable: Injectable<F>,
): Mock<FunctionOf<F>> => {
  const spy = vi.fn<FunctionOf<F>>();

  const spyOn = (instance: unknown): unknown =>
    isPromise(instance) ? instance.then(spyOn) : spy.mockImplementation(instance as never);

  decorateFactory(
    di,
    `spying-decorator-for-${injectable.id}`,
    injectable,
    (factory) =>
      (...parameters) =>
        spyOn(factory(...parameters)),
  );

  return spy;
};

/** Records the parameters for which instances of an injectable are made, and what they are. */
export const getSpyFactoryOf = <F extends AnyFunction>(
  di: Container,
  injectable: Injectable<F>,
): Mock<F> => {
  const spy = vi.fn<F>();

  decorateFactory(di, `spying-factory-decorator-for-${injectable.id}`, injectable, (factory) =>
    spy.mockImplementation(factory as never),
  );

  return spy;
};

/** All of these for one container: `mainDi.getOverrideOf(openLinkInjectionToken)` */
export const getOverridesFor = (di: Container) => ({
  getOverrideOf: <F extends Factory>(target: Alias<F>, isAsync?: boolean) =>
    getOverrideOf(di, target, isAsync),
  getStrictOverrideOf: <F extends Factory>(target: Alias<F>) => getStrictOverrideOf(di, target),
  getAsyncOverrideOf: <F extends Factory>(target: Alias<F>, isAsync?: boolean) =>
    getAsyncOverrideOf(di, target, isAsync),
  getAsyncFactoryOverrideOf: <F extends AnyFunction>(target: Alias<F>) =>
    getAsyncFactoryOverrideOf(di, target),
  getOverrideWithParamsOf: <F extends Factory>(target: Alias<F>) =>
    getOverrideWithParamsOf(di, target),
  getAsyncOverrideWithParamsOf: <F extends Factory>(target: Alias<F>) =>
    getAsyncOverrideWithParamsOf(di, target),
  getSpyOf: <F extends Factory>(injectable: Injectable<F>) => getSpyOf(di, injectable),
  getSpyFactoryOf: <F extends AnyFunction>(injectable: Injectable<F>) =>
    getSpyFactoryOf(di, injectable),
});

/** Registers injectables below one of this id, as a feature or an extension would. */
export const registerInScope = (
  di: Container,
  id: string,
  ...injectables: readonly Injectable[]
): void => {
  const scope = getInjectable({
    id,
    instantiate: (scopedDi) => scopedDi.register(...injectables),
  });

  di.register(scope);
  di.inject(scope);
};
