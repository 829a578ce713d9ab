import { observable, runInAction } from "mobx";
import { useMemo } from "react";
import { getFeature } from "#core/container/features/feature.ts";
import { deferAwait } from "#core/utilities/promises/defer-await.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import type { Alias, Factory } from "../alias.ts";
import { useDi } from "./use-inject.ts";

/** The instance as it is: a promise stays one. */
export const useSyncInject = <F extends Factory>(
  alias: Alias<F>,
  ...parameters: Parameters<F>
): ReturnType<F> => useDi().inject(alias, ...parameters) as ReturnType<F>;

/** A box for an instance that comes later, with nothing in it until then. */
export const useInjectAsReactive = <F extends Factory>(
  alias: Alias<F>,
  ...parameters: Parameters<F>
) => {
  const instance = useSyncInject(alias, ...parameters);

  return useMemo(() => {
    const box = observable.box<Awaited<ReturnType<F>> | undefined>(undefined, { deep: false });
    const set = (value: Awaited<ReturnType<F>>) => runInAction(() => box.set(value));

    if (instance instanceof Promise) {
      instance.then(set);
    } else {
      set(instance as Awaited<ReturnType<F>>);
    }

    return box;
  }, [instance]);
};

/** A function that comes later, but can be called at once: it runs once it is there. */
export const useInjectDeferAwait = <Function extends AnyFunction, Parameter = void>(
  alias: Alias<(parameter: Parameter) => Promise<Function>>,
  ...parameters: Parameters<(parameter: Parameter) => void>
): ((...args: Parameters<Function>) => Promise<Awaited<ReturnType<Function>>>) =>
  deferAwait(useSyncInject(alias, ...parameters) as Promise<Function>);

export const useSyncInjectFeature = getFeature({ id: "use-sync-inject", register: () => {} });

export const useInjectAsReactiveFeature = getFeature({
  id: "use-inject-as-reactive",
  register: () => {},
});

export const useInjectDeferAwaitFeature = getFeature({
  id: "use-inject-defer-await",
  register: () => {},
});
