import { createContext, use, useDeferredValue, useMemo } from "react";
import type { Alias, Factory, Injectable } from "../alias.ts";
import type { Di } from "../di.ts";
import { unwrapPromise } from "./unwrap-promise.ts";

/** The part of a container that components need. */
export type ComponentDi = Pick<Di, "inject" | "injectMany" | "injectFactory">;

const DiContext = createContext<ComponentDi | undefined>(undefined);

/** Gives the components below it their container. */
export const DiContextProvider = DiContext.Provider;

export const useDi = (): ComponentDi => {
  // Unlike other hooks, this one may be called under a condition, as plugins of elements do.
  const di = use(DiContext);

  if (!di) {
    throw new Error("Tried to use the container in a component, but none is above it.");
  }

  return di;
};

type Instance<F extends Factory> = Awaited<ReturnType<F>>;

/** The instance of an alias. While it is a pending promise, the nearest suspense boundary shows its fallback. */
export const useInject = <F extends Factory>(
  alias: Alias<F>,
  ...parameters: Parameters<F>
): Instance<F> => unwrapPromise(useInstance(alias, parameters)) as Instance<F>;

/** As `useInject`, but a new pending promise leaves the previous instance on the screen. */
export const useInjectDeferred = <F extends Factory>(
  alias: Alias<F>,
  ...parameters: Parameters<F>
): Instance<F> => unwrapPromise(useDeferredValue(useInstance(alias, parameters))) as Instance<F>;

/** A function that injects when it is called with the parameters. */
export const useInject2 = <F extends Factory>(alias: Alias<F>): F => {
  const di = useDi();

  return useMemo(() => di.injectFactory(alias), [di, alias]);
};

const useInstance = <F extends Factory>(alias: Alias<F>, parameters: Parameters<F>) => {
  const di = useDi();
  const { lifecycle, transient, instantiate } = alias as unknown as Injectable;
  const isTransient = transient || lifecycle?.id === "transient";

  if (isTransient && instantiate.constructor.name === "AsyncFunction") {
    throw getAsyncTransientError(alias);
  }

  const instance = di.inject(alias, ...parameters);

  // Every rendering would wait for a promise of its own, and so for ever.
  if (isTransient && instance instanceof Promise) {
    throw getAsyncTransientError(alias);
  }

  return instance;
};

const getAsyncTransientError = ({ id }: Alias) =>
  new Error(
    `Tried to useInject, but the injectable "${id}" was an async transient, which is not supported until React 20`,
  );
