/*
 * Closes the application when the back end quits, by running the injected closing function at that
 * moment.
 */
import {
  closeApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";

export const closingOfApplicationInjectable = getInjectable({
  id: "closing-of-application",
  injectionToken: onQuitOfBackEndInjectionToken,
  instantiate: (di) => ({ run: di.inject(closeApplicationInjectionToken) }),
});
