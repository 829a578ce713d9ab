import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";

/** Registers what an operation does: `implement(forceAppExitInjectable, () => () => process.exit(1))`. */
export const implement = <Operation>(
  operation: InjectionToken2<() => Operation, "one">,
  instantiate: (di: Di) => Operation,
) =>
  getInjectable({
    id: operation.id,
    injectionToken: operation,
    causesSideEffects: true,
    instantiate,
  });
