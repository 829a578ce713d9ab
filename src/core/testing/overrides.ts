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

/** Lets a container give this instance for an alias, whether or not anything is registered for it. */
export const substitute = <F extends Factory>(
  di: Container,
  target: Alias<F>,
  instance: ReturnType<F>,
): void => {
  if (di.hasRegistrations(target)) {
    di.override(target, () => instance);
  } else if (isInjectionToken(target)) {
    di.register(
      getInjectable({
        id: `mocked-impl-for-${target.id}`,
        injectionToken: target as never,
        instantiate: () => instance,
      }),
    );
  } else {
    di.earlyOverride(target as Injectable<F>, () => instance);
  }
};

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

/** Lets the test settle the asynchronous instances of an injectable, each asked for by its parameter. */
export const getAsyncFactoryOverrideOf = <F extends AnyFunction>(
  di: Container,
  target: Alias<F>,
): AsyncFunction<F> => {
  const factory = asyncFn<F>();
  const instantiate = (_di: unknown, ...parameters: Parameters<F>) => factory(...parameters);

  if (di.hasRegistrations(target)) {
    di.override(target, instantiate);
  } else if (isInjectionToken(target)) {
    throw new Error(
      "Overriding an injection token which is does not have a backing registration as a async factory is not supported",
    );
  } else {
    di.earlyOverride(target as Injectable<F>, instantiate);
  }

  return factory;
};

/** Records the calls of an injectable function, which still does its work. */
export const getSpyOf = <F extends Factory>(
  di: Container,
  injectable: Injectable<F>,
): Mock<FunctionOf<F>> => {
  const spy = vi.fn<FunctionOf<F>>();

  const spyOn = (instance: unknown): unknown =>
    isPromise(instance) ? instance.then(spyOn) : spy.mockImplementation(instance as never);

  di.register(
    getInjectable2({
      id: `spying-decorator-for-${injectable.id}`,
      injectionToken: instantiationDecoratorToken.for(injectable),
      instantiate: () => () => (instantiate: AnyFunction) =>
        injectable.aliasType === "injectable2"
          ? (scopedDi: unknown) => {
              const factory = instantiate(scopedDi);

              return (...parameters: readonly unknown[]) => spyOn(factory(...parameters));
            }
          : (...parameters: readonly unknown[]) => spyOn(instantiate(...parameters)),
    } as never),
  );

  return spy;
};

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
