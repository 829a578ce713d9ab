/*
 * Builds the model of a release's details for one tab and wires it to the requests, notifications
 * and panels of its cluster. The model is created once per key, outside the reactive part, so its
 * state outlives each reload. What consumers get is an async value that hands out the model after
 * a load has ended.
 */
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { resolveHelmReleaseRepoInjectionToken } from "#helm/charts/contracts.ts";
import { getUnsavedTexts } from "#resources/details/page/unsaved-texts.ts";
import {
  hideHelmReleaseDetailsPanelInjectionToken,
  releasesInjectionToken,
  requestDetailedHelmReleaseInjectionToken,
  requestHelmReleaseConfigurationInjectionToken,
  requestHelmReleaseUpdateInjectionToken,
  type SelectedHelmRelease,
  showUpgradeChartTabInjectionToken,
} from "../contracts.ts";
import { ReleaseDetailsModel, type ValuesDraft } from "./release-details-model.tsx";

/**
 * The tab is part of the key, so the same release open in two tabs has two models, each with its
 * own draft.
 */
type ReleaseInTab = SelectedHelmRelease & { readonly tabId: string };

/** The details of a release. They are loaded anew whenever the releases of its cluster change. */
export const releaseDetailsInjectable = getInjectable({
  id: "helm-release-details",
  lifecycle: getKeyedSingletonLifecycleForObject<ReleaseInTab>()(
    "clusterId",
    "name",
    "namespace",
    "tabId",
  )(),
  instantiate: async (di, { clusterId, name, namespace, tabId }: ReleaseInTab) => {
    const releases = await di.inject(releasesInjectionToken, { clusterId });
    const showError = di.inject(showErrorNotificationInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);
    // What became of the last try takes the place of what became of the one before.
    const id = `save values ${clusterId} ${namespace}/${name}`;

    // The model checks a Result for failures, hence the wrapping of the plain requests.
    const model = new ReleaseDetailsModel({
      name,
      namespace,
      draft: getUnsavedTexts<ValuesDraft>({ clusterId, tabId }, `helm/${namespace}/${name}`),
      requestDetailedHelmRelease: withTryForResult(
        di.inject(requestDetailedHelmReleaseInjectionToken, clusterId),
      ),
      requestHelmReleaseConfiguration: withTryForResult(
        di.inject(requestHelmReleaseConfigurationInjectionToken, clusterId),
      ),
      updateRelease: withTryForResult(di.inject(requestHelmReleaseUpdateInjectionToken, clusterId)),
      resolveHelmReleaseRepo: di.inject(resolveHelmReleaseRepoInjectionToken),
      showErrorNotification: (message) => showError(message, { id, clusterId }),
      showSuccessNotification: (message) => showSuccess(message, { id }),
      showUpgradeChartTab: di.inject(showUpgradeChartTabInjectionToken, clusterId),
      hideHelmReleaseDetails: di.inject(hideHelmReleaseDetailsPanelInjectionToken, tabId),
    });

    // A failed load resolves as well, so consumers receive the model and find the failure in its
    // loadingError.
    return asyncComputed({
      getValueFromObservedPromise: async () => {
        // The value itself is not used; reading it makes a change of the releases run this
        // function again. It has to come before the await, as MobX tracks just the synchronous
        // part.
        releases.value.get();
        await model.load();

        // The same object each time, so consumers learn of new data through the model's own boxes.
        return model;
      },
      betweenUpdates: "show-latest-value",
    });
  },
});
