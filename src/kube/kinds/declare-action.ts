import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

/** Declares a function that does something in a cluster. It is injected with the cluster's id. */
export const declareAction = <Action>(
  id: string,
  getAction: (di: Di, clusterId: string) => Action,
) => {
  const injectionToken = getInjectionToken2<(clusterId: string) => Action>({
    id,
    cardinality: "one",
  })();

  return getInjectableBunch({
    injectionToken,
    injectable: getInjectable({
      id,
      injectionToken,
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: getAction,
    }),
  });
};

/** A Result of nothing, where there should be something, is a failure. */
export const expectFound =
  (complaint: string) =>
  <Value>(found: Result<Value | undefined>): Result<Value> =>
    result.andThen((value: Value | undefined) =>
      value === undefined ? result.error(new Error(complaint)) : result.ok(value),
    )(found);
