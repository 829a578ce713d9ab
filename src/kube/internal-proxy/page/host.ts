/*
 * Takes the host for the internal APIs, with its port if it has one, from the address of the page.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "../contracts.ts";

/** The proxy serves the window's page, too. */
export const hostHeaderBaseInjectable = getInjectable({
  id: "host-header-base-for-internal-apis",
  injectionToken: hostHeaderBaseForInternalApisInjectionToken,
  causesSideEffects: true,
  instantiate: () => location.host,
});
