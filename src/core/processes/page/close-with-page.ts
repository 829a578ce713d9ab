import {
  afterApplicationIsLoadedInjectionToken,
  closeApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { closeApplicationRequest } from "#core/desktop-operations/contracts.ts";
import { handOverInjectable } from "./hand-over.ts";

/** Main asks a page to close before it closes the window. Nobody asks when the page goes by itself. */
export const closingOfApplicationInjectable = getInjectable({
  id: "closing-of-application",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const close = di.inject(closeApplicationInjectionToken);
    const services = di.inject(pageServicesInjectionToken);
    const handOver = di.inject(handOverInjectable);
    const startClosing = di.inject(withOrphanPromiseForInjectionToken)("closing-of-application")(
      close,
    );

    return {
      run: () => {
        services.onRequest(closeApplicationRequest, () => {
          handOver();

          return close();
        });

        addEventListener("beforeunload", handOver);
        // Not before: a page that follows a link to elsewhere is kept from leaving, and must live on.
        addEventListener("pagehide", startClosing);
      },
    };
  },
});
