/*
 * Tells whether the page that is connected now is the one that last announced itself. The listener
 * stores the connected page when the announcement comes, and the computed value compares the two
 * by identity. Once another page connects, the value is false without any reset, until that page
 * announces itself as well.
 */
import { computed, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { takesAddressesChannel } from "../takes-addresses.ts";

/** The last page of the application window that has said that it takes addresses. */
export const pageForAddressesInjectable = make("page-for-addresses", () =>
  observable.box<object | undefined>(undefined, { deep: false }),
);

export const takesAddressesListenerInjectable = getRequestChannelListenerInjectable({
  channel: takesAddressesChannel,
  getHandler: (di) => {
    const pageForAddresses = di.inject(pageForAddressesInjectable);
    const { connectedPage } = di.inject(applicationWindowInjectionToken);

    return () => runInAction(() => pageForAddresses.set(connectedPage.get()));
  },
});

/** Whether the application window has a page that takes addresses. */
export const rendererLoadedInjectable = make("renderer-loaded", (di) => {
  const pageForAddresses = di.inject(pageForAddressesInjectable);
  const { connectedPage } = di.inject(applicationWindowInjectionToken);

  return computed(() => {
    const page = connectedPage.get();

    // Before any page connects, both sides are undefined and would be equal, hence the first
    // check.
    return page !== undefined && page === pageForAddresses.get();
  });
});
