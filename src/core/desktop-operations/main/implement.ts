import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { implement as implementShared } from "#core/shared-functions/contracts.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";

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

/** The same for one that windows ask main for. */
export const implementForWindows = <Operation extends AnyFunction>(
  operation: InjectionToken2<() => Operation>,
  instantiate: (di: Di) => Operation,
) => implementShared(operation, instantiate, { causesSideEffects: true });
