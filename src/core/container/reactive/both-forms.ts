/*
 * Wraps one reactive injection in two injectables, one for each form of token, and bundles them so
 * that they are registered together. Both hand over the same pair of token and arguments, so they
 * share whatever `injectable` keeps for that pair.
 */
import type { IComputedValue } from "mobx";
import { noop } from "#core/utilities/values/defined.ts";
import type { Alias } from "../alias.ts";
import { getInjectableBunch } from "../bunch.ts";
import { getInjectable, getInjectable2 } from "../injectable.ts";
import type { InjectionToken, InjectionToken2 } from "../injection-token.ts";
import type { ReactiveInjectionInjectable } from "./reactive-instances.ts";

/**
 * Offers a reactive injection to injectables of both forms: those of the first are given the computed value,
 * those of the second a function that reads it.
 */
export const getBothForms = (
  injectable: ReactiveInjectionInjectable,
  first: InjectionToken<(token: Alias, ...args: never) => IComputedValue<unknown>>,
  second: InjectionToken2<(token: Alias) => (...args: never) => unknown>,
  assertIsAllowed: (token: Alias) => void = noop,
) =>
  getInjectableBunch({
    first: getInjectable({
      id: first.id,
      injectionToken: first,
      instantiate:
        (di) =>
        (injectionToken, ...args) => {
          assertIsAllowed(injectionToken);

          return di.inject(injectable, { injectionToken, args });
        },
    }),
    second: getInjectable2({
      id: second.id,
      injectionToken: second,
      instantiate: (di) => {
        // Injected without a parameter, this is the function that takes the injection later.
        const getComputed = di.inject(injectable);

        return (injectionToken) => {
          // Checked as soon as the token is given, so a refused token fails before any arguments
          // are known.
          assertIsAllowed(injectionToken);

          // The value is read within the call, so a reaction that calls this function follows it.
          return (...args) => getComputed({ injectionToken, args }).get();
        };
      },
    }),
  });
