/*
 * Remembers which page of the application window last reported that it is complete, and derives
 * from it whether the current page is. A reload or crash makes this false without any reset,
 * because the remembered page no longer matches.
 */
import { computed, observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { pageIsCompleteChannel } from "../contracts.ts";
import {
  applicationWindowInjectionToken,
  applicationWindowIsCompleteInjectionToken,
} from "./contracts.ts";

/**
 * Shallow, so the page keeps its identity, which is all that is compared.
 */
export const lastCompletePageInjectable = make("last-complete-page", () =>
  observable.box<object | undefined>(undefined, { deep: false }),
);

export const pageIsCompleteListenerInjectable = getRequestChannelListenerInjectable({
  channel: pageIsCompleteChannel,
  getHandler: (di) => {
    const lastCompletePage = di.inject(lastCompletePageInjectable);
    const { connectedPage } = di.inject(applicationWindowInjectionToken);

    // Takes the page that is connected when the report arrives, not when the handler was made.
    return () => runInAction(() => lastCompletePage.set(connectedPage.get()));
  },
});

export const applicationWindowIsCompleteInjectable = provide(
  applicationWindowIsCompleteInjectionToken,
  (di) => {
    const lastCompletePage = di.inject(lastCompletePageInjectable);
    const { connectedPage } = di.inject(applicationWindowInjectionToken);

    return computed(() => {
      const page = connectedPage.get();

      // Before any report both sides are undefined and would be equal, so a missing page is ruled
      // out first.
      return page !== undefined && page === lastCompletePage.get();
    });
  },
);
