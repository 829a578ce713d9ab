import { identity } from "es-toolkit";
import { isPromise } from "#core/utilities/promises/promises.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import { pipeline } from "./pipeline.ts";

type Arguments = readonly unknown[];

/** What the decorated function gives, or what stands in for it after an error. */
type OrReplacement<Outcome, Replacement> =
  Outcome extends PromiseLike<infer Value>
    ? Promise<Value | Awaited<Replacement>>
    : Outcome | Replacement;

/** Adds something to a function that takes at least the arguments `Known`. */
export type Decorator<Known extends Arguments = Arguments, Replacement = never> = <
  Given extends Known,
  Outcome,
>(
  toBeDecorated: (...args: Given) => Outcome,
) => (...args: Given) => OrReplacement<Outcome, Replacement>;

/** The functions that are called around a call. The outcome of a promise counts, not the promise. */
export type DecoratorHooks<Known extends Arguments, Replacement> = {
  readonly tapBefore?: (args: Known) => unknown;
  /** Gives the function to call in place of the decorated one. */
  readonly onBefore?: (toBeDecorated: AnyFunction) => AnyFunction;
  readonly tapAfter?: (outcome: unknown, args: Known) => unknown;
  /** Gives what stands in for the outcome, or throws. */
  readonly onCatch?: (error: unknown, args: Known) => Replacement;
  readonly tapCatch?: (error: unknown, args: Known) => unknown;
};

type Configuration = { readonly configuration: Arguments; readonly unconfigured: AnyFunction };
type Configured = { readonly __configured?: { readonly configurations: readonly Configuration[] } };

/** Lets the decorators that a function makes tell how they were made, in `__configured`. */
export const withConfigurability = <Factory extends AnyFunction>(
  makeDecorator: Factory,
): Factory & { readonly __configurable: true } => {
  const unconfigured = Object.assign(
    (...configuration: Arguments) =>
      pipeline(makeDecorator(...configuration) as AnyFunction & Configured, (decorator) =>
        Object.assign(decorator, {
          __configured: {
            configurations: [
              ...(decorator.__configured?.configurations ?? []),
              { configuration, unconfigured },
            ],
          },
        }),
      ),
    { __configurable: true },
  ) as Factory & { readonly __configurable: true };

  return unconfigured;
};

/**
 * Makes a decorator of what is to happen around a call:
 *
 *     const withCounting = withDecoratorFor({ tapAfter: () => count("release-list") });
 */
export const withDecoratorFor = withConfigurability(
  <Known extends Arguments = Arguments, Replacement = never>(
    hooks: DecoratorHooks<Known, Replacement>,
  ): Decorator<Known, Replacement> => {
    const {
      tapBefore,
      onBefore = identity,
      tapAfter,
      onCatch = rethrow,
      tapCatch,
    } = hooks as DecoratorHooks<Arguments, unknown>;

    return ((toBeDecorated: AnyFunction) => {
      const decorated = function (this: unknown, ...args: unknown[]) {
        const succeed = (outcome: unknown) => {
          tapAfter?.(outcome, args);

          return outcome;
        };

        const replace = (error: unknown) => {
          try {
            return onCatch(error, args);
          } catch (thrown) {
            tapCatch?.(thrown, args);
            throw thrown;
          }
        };

        const fail = (error: unknown) => pipeline(replace(error), succeed);

        try {
          tapBefore?.(args);
          const outcome = onBefore(toBeDecorated).apply(this, args);

          return isPromise(outcome) ? outcome.then(succeed).catch(fail) : succeed(outcome);
        } catch (error) {
          return fail(error);
        }
      };

      return passFor(toBeDecorated, decorated);
    }) as Decorator<Known, Replacement>;
  },
);

const rethrow = (error: unknown): never => {
  throw error;
};

/** Lets the members of a function be read through its wrapper, also those it gets later. */
const passFor = (wrapped: AnyFunction, wrapper: AnyFunction) => {
  Reflect.deleteProperty(wrapper, "name");
  Reflect.deleteProperty(wrapper, "length");
  Object.setPrototypeOf(wrapper, wrapped);

  return Object.assign(wrapper, { toString: () => wrapped.toString() });
};

type ErrorClass<Thrown = unknown> = abstract new (...args: never) => Thrown;

export const errorIs =
  <Thrown>(errorClass: ErrorClass<Thrown>) =>
  (error: unknown): error is Thrown =>
    error instanceof errorClass;

/**
 * Puts something in the place of errors of the given classes. Others are thrown on.
 *
 *     decorate(listReleases, withCatchFor(() => [], HelmError))
 */
export const withCatchFor = withConfigurability(
  <Known extends Arguments, Thrown, Replacement>(
    mapper: (error: Thrown, args: Known) => Replacement,
    ...errorClasses: readonly ErrorClass<Thrown>[]
  ) =>
    withDecoratorFor({
      onCatch: (error, args: Known) =>
        errorClasses.some((errorClass) => errorIs(errorClass)(error))
          ? mapper(error as Thrown, args)
          : rethrow(error),
    }),
);

/** A decorator for work that nobody waits for. Decorate it with what tells of errors first. */
export const withErrorSuppression = withDecoratorFor({ onCatch: () => undefined });

/** The function with all decorators around it, the last one outermost. */
export const decorate = <Given extends Arguments, Outcome>(
  toBeDecorated: (...args: Given) => Outcome,
  ...decorators: readonly ((
    toBeDecorated: (...args: Given) => Outcome,
  ) => (...args: Given) => Outcome)[]
): ((...args: Given) => Outcome) => {
  const decorated = decorators.reduce(
    (current, decorator) => pipeline(current, decorator),
    toBeDecorated,
  );

  return pipeline(decorated, (wrapper) =>
    Object.assign(wrapper, { __decorated: { decorators, toBeDecorated } }),
  );
};
