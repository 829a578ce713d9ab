/*
 * Has main close its application as the user quits: the close function itself serves as `run`.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { closeApplicationInjectionToken, onQuitOfBackEndInjectionToken } from "../contracts.ts";

export const closingOfApplicationInjectable = getInjectable({
  id: "closing-of-application",
  injectionToken: onQuitOfBackEndInjectionToken,
  instantiate: (di) => ({ run: di.inject(closeApplicationInjectionToken) }),
});
