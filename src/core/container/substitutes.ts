import { camelCase } from "es-toolkit";
import type { Alias, Factory, Injectable } from "./alias.ts";
import type { Container, Di } from "./di.ts";
import type { InstantiationDecorator } from "./extension-tokens.ts";
import { getInjectable, getInjectable2, lifecycleEnum } from "./injectable.ts";
import { type AnyToken, getInjectionToken } from "./injection-token.ts";
import { applicationWindowOnly, subWindowOnly } from "./window-only.ts";

// A feature brings along what stands in for its side effects where it is tried out in a container of
// its own. In a running application nothing of it runs.

/** A substitute for an injectable's own instance. */
type GlobalOverride = {
  readonly injectable: Alias;
  readonly overridingInstantiate: (di: Di, ...parameters: never) => unknown;
};

/** `getGlobalOverride(homeFolderInjectable, () => "/home/somebody")` */
export const getGlobalOverride = <F extends Factory>(
  injectable: Alias<F>,
  overridingInstantiate: (di: Di, ...parameters: Parameters<F>) => ReturnType<F>,
): GlobalOverride => ({ injectable, overridingInstantiate });

/** The substitute of a function that reaches outside: who needs it has to say what it does instead. */
export const getGlobalOverrideForFunction = (injectable: Alias): GlobalOverride => ({
  injectable,
  overridingInstantiate:
    () =>
    (...args: readonly unknown[]) => {
      const failure = `Tried to invoke a function "${injectable.id}" without override.`;
      console.warn(`${failure} The args were:`, args);

      throw new Error(
        `${failure} Add eg. "di.override(${camelCase(injectable.id)}Mock)" to the unit test interested in this.`,
      );
    },
});

/** Registers substitutes in a container. */
type DefaultOverride = (di: Container) => void;

/**
 * Gives a token an injectable where nothing else is registered for it. `instantiate` is of the
 * token's form:
 *
 *     registerDefaultTestDouble(sendMessageToChannelInjectionToken, () => () => {})
 */
export const registerDefaultTestDouble =
  <SomeToken extends AnyToken>(
    token: SomeToken,
    instantiate: ReturnType<InstantiationDecorator<SomeToken>>,
    lifecycle: Injectable["lifecycle"] = lifecycleEnum.singleton,
  ): DefaultOverride =>
  (di) => {
    if (di.hasRegistrations(token)) {
      return;
    }

    const id = `${token.id}-stub`;

    di.register(
      token.aliasType === "injection-token2"
        ? getInjectable2({ id, injectionToken: token, instantiate } as never)
        : getInjectable({ id, injectionToken: token, instantiate, lifecycle } as never),
    );
  };

type Substitutions = {
  readonly globalOverrides?: readonly GlobalOverride[];
  readonly defaultOverrides?: readonly DefaultOverride[];
};

/** Gives a function that puts substitutions in place in a container. */
export const useOverridesWith =
  (getLists: () => Substitutions) =>
  (di: Container): void => {
    const { globalOverrides = [], defaultOverrides = [] } = getLists();

    for (const { injectable, overridingInstantiate } of globalOverrides) {
      if (di.hasRegistrations(injectable) || !isForSomeWindows(injectable)) {
        di.override(injectable, overridingInstantiate);
      }
    }

    for (const registerSubstitutes of defaultOverrides) {
      registerSubstitutes(di);
    }
  };

const isForSomeWindows = ({ tags = [] }: Alias & Pick<Injectable, "tags">) =>
  tags.includes(applicationWindowOnly) || tags.includes(subWindowOnly);

/** The substitutes of a feature, to be run with the container that it is registered in. */
export const testUtilityRunnableInjectionToken = getInjectionToken<{
  readonly run: (di: Container) => void;
}>({ id: "test-utility-runnable" });

/**
 * Holds a feature's substitutions. The feature registers it with the rest:
 *
 *     export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
 *       globalOverrides: [getGlobalOverrideForFunction(openLinkInjectable)],
 *     });
 */
export const getTestUtilRunnableForOverrides = (substitutions: Substitutions) =>
  getInjectable({
    id: "test-util-runnable",
    injectionToken: testUtilityRunnableInjectionToken,
    instantiate: () => ({ run: useOverridesWith(() => substitutions) }),
  });

/** Puts the substitutions of every feature in the container in place. */
export const runAllTestUtilityRunnables = (di: Container): void => {
  for (const { run } of di.injectMany(testUtilityRunnableInjectionToken)) {
    run(di);
  }
};
