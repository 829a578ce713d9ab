import {
  afterApplicationIsLoadedInjectionToken,
  closeApplicationInjectionToken,
  handOverBeforeUnloadInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { closeApplicationRequest } from "#core/desktop-operations/contracts.ts";

/** Main asks a page to close before it closes the window. Nobody asks when the page goes by itself. */
export const closingOfApplicationInjectable = getInjectable({
  id: "closing-of-application",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const close = di.inject(closeApplicationInjectionToken);
    const services = di.inject(pageServicesInjectionToken);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
    const startClosing = withOrphanPromiseFor("closing-of-application")(close);
    const startHandingOver = withOrphanPromiseFor("hand-over-before-unload")(
      (handOver: () => void) => handOver(),
    );

    return {
      run: () => {
        services.onRequest(closeApplicationRequest, close);

        addEventListener("beforeunload", () => {
          di.injectMany(handOverBeforeUnloadInjectionToken).forEach(startHandingOver);
        });
        // Not before: a page that follows a link to elsewhere is kept from leaving, and must live on.
        addEventListener("pagehide", startClosing);
      },
    };
  },
});
