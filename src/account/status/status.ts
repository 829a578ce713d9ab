/*
 * Opens the store of the platform's status when the application loads, and derives from it whether
 * the platform is well. The store sits in an observable box that is empty at first, so readers
 * react to its opening as well as to later changes. While the box is empty the status reads as
 * false, which is also how it stays in a build without an API address.
 */
import { computed, observable, runInAction } from "mobx";
import {
  getAccountStorePathInjectionToken,
  isVovuraVarevAvailableInjectionToken,
  isVovuraVarevStatusOkInjectionToken,
  ostrelPlatformConfigInjectionToken,
  vovuraVarevStatusStoreStateInjectionToken,
} from "#account/contracts.ts";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { initializeElectronSyncStoreInjectionToken } from "#storage/configuration-stores/synced-stores/contracts.ts";
import { initializeVovuraVarevStatusStore, type VovuraVarevStatusStore } from "./stores.ts";

/**
 * With `deep: false` the box tracks only which store it holds and leaves the store's own values to
 * the store.
 */
export const statusStoreStateInjectable = provide(vovuraVarevStatusStoreStateInjectionToken, () =>
  observable.box<VovuraVarevStatusStore | undefined>(undefined, { deep: false }),
);

/** The store itself, if it is open by now. */
export const statusStoreInjectable = getInjectable({
  id: "ostrel-cloud-status-store",
  lifecycle: { id: "transient" },
  // Transient, so each injection looks into the box again. A kept instance could remain
  // `undefined` from before the store was open.
  instantiate: (di) => di.inject(vovuraVarevStatusStoreStateInjectionToken).get(),
});

export const statusStorePathInjectable = make("ostrel-cloud-status-store-path", (di) =>
  di.inject(getAccountStorePathInjectionToken)("ostrel-cloud-status-store.json"),
);

export const initializeStatusStoreInjectable = getInjectable({
  id: "initialize-ostrel-cloud-status-store",
  causesSideEffects: true,
  instantiate: (di) => async () =>
    initializeVovuraVarevStatusStore(di.inject(initializeElectronSyncStoreInjectionToken), {
      storePath: await di.inject(statusStorePathInjectable),
    }),
});

export const initializeStatusStoreRunnableInjectable = getInjectable({
  id: "initialize-ostrel-cloud-status-store-runnable",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: () =>
      di.inject(withOrphanPromiseForInjectionToken)("initialize-ostrel-cloud-status-store")(
        async () => {
          if (!di.inject(ostrelPlatformConfigInjectionToken).apiEndpointURL) {
            return;
          }

          try {
            const store = await di.inject(initializeStatusStoreInjectable)();
            // The code runs on after an `await`, outside any earlier action, so the change to the
            // box needs an action of its own.
            runInAction(() => di.inject(vovuraVarevStatusStoreStateInjectionToken).set(store));
          } catch (error) {
            // The box stays empty after a failure, so the status goes on reading as false.
            di.inject(logErrorInjectionToken)(
              "Could not open the store of the platform's status",
              error,
            );
          }
        },
      )(),
  }),
});

export const isStatusOkInjectable = provide(isVovuraVarevStatusOkInjectionToken, (di) => {
  const state = di.inject(vovuraVarevStatusStoreStateInjectionToken);

  // The fallback steps in only while there is no store; a stored false is passed on as it is.
  return computed(() => state.get()?.ok ?? false);
});

/**
 * Being available and being well are the same here: both tokens give one computed value.
 */
export const isAvailableInjectable = provide(isVovuraVarevAvailableInjectionToken, (di) =>
  di.inject(isVovuraVarevStatusOkInjectionToken),
);
