/*
 * Sends main a request without content once the application has loaded in the application window.
 * An earlier announcement would say that the page takes addresses while its routes may not be
 * there yet.
 */
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { takesAddressesChannel } from "../takes-addresses.ts";

/** By now features have added their routes. */
export const takeAddressesInjectable = getInjectable({
  id: "take-addresses",
  tags: [applicationWindowOnly],
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => di.inject(requestFromChannelInjectionToken)(takesAddressesChannel),
  }),
});
