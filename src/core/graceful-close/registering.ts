/*
 * Enters work in the disposer state that the closing run reads, and hands out the way to remove
 * it. Auto-dispose builds on this: the owner and the close get the same function, which ends the
 * work and withdraws it.
 */
import { getInjectable, provide } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  involveInGracefulCloseOfApplicationInjectionToken,
  withAutoDisposeInjectionToken,
} from "./contracts.ts";
import { disposerStateInjectable } from "./disposer-state.ts";

export const involveInGracefulCloseOfApplicationInjectable = provide(
  involveInGracefulCloseOfApplicationInjectionToken,
  (di) => (workId, disposer) => {
    // The set compares by identity, so the same work id given twice makes two items, each
    // withdrawn on its own.
    const item = { workId, disposer };
    di.inject(disposerStateInjectable).add(item);

    return () => {
      di.inject(disposerStateInjectable).delete(item);
    };
  },
);

export const withAutoDisposeInjectable = getInjectable({
  id: "with-auto-dispose",
  injectionToken: withAutoDisposeInjectionToken,
  instantiate:
    (di) =>
    <Arguments extends readonly unknown[]>(start: (...args: Arguments) => Disposer) =>
    (...args: Arguments) => {
      const dispose = start(...args);

      const disposeAndWithdraw = () => {
        // The outcome is passed on so that closing can wait for it if it is a promise.
        const outcome = dispose();
        withdraw();

        return outcome;
      };

      const withdraw = di.inject(involveInGracefulCloseOfApplicationInjectionToken)(
        "with-auto-dispose(unknown)",
        disposeAndWithdraw,
      );

      return disposeAndWithdraw;
    },
});
