/*
 * Decorates the start of the application in main so that it waits for the desktop shell. Calling
 * the start first runs, synchronously, what has to happen before the shell is ready, then waits,
 * then runs the original start.
 */
import {
  beforeElectronIsReadyInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { whenReadyInjectable } from "#core/desktop-operations/main/contracts.ts";
import { runManySyncInjectionToken } from "#core/run-many/contracts.ts";

export const startElectronApplicationInjectable = getInjectable({
  id: "start-electron-application",
  injectionToken: instantiationDecoratorToken.for(startApplicationInjectionToken),
  instantiate: () => (instantiate) => (di) => {
    const whenReady = di.inject(whenReadyInjectable);
    const runBeforeReady = di.inject(runManySyncInjectionToken)(
      beforeElectronIsReadyInjectionToken,
    );
    const start = instantiate(di);

    return () => {
      // A throw here leaves the call at once, not as a rejected promise. start-or-tell.ts makes
      // the call inside its `try`, so it catches both.
      runBeforeReady();

      return whenReady().then(start);
    };
  },
});
