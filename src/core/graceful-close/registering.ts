import { getInjectable2 } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  involveInGracefulCloseOfApplicationInjectionToken,
  withAutoDisposeInjectionToken,
} from "./contracts.ts";
import { disposerStateInjectable } from "./disposer-state.ts";

export const involveInGracefulCloseOfApplicationInjectable = getInjectable2({
  id: "involve-in-graceful-close-of-application",
  injectionToken: involveInGracefulCloseOfApplicationInjectionToken,
  instantiate: (di) => {
    const getState = di.inject(disposerStateInjectable);

    return () => (workId, disposer) => {
      const item = { workId, disposer };
      getState().add(item);

      return () => {
        getState().delete(item);
      };
    };
  },
});

export const withAutoDisposeInjectable = getInjectable2({
  id: "with-auto-dispose",
  injectionToken: withAutoDisposeInjectionToken,
  consumptions: [involveInGracefulCloseOfApplicationInjectionToken],
  instantiate: (di) => {
    const getInvolve = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

    return () =>
      <Arguments extends readonly unknown[]>(start: (...args: Arguments) => Disposer) =>
      (...args: Arguments) => {
        const dispose = start(...args);

        const disposeAndWithdraw = () => {
          const outcome = dispose();
          withdraw();

          return outcome;
        };

        const withdraw = getInvolve()("with-auto-dispose(unknown)", disposeAndWithdraw);

        return disposeAndWithdraw;
      };
  },
});
