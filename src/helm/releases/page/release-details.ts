import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { resolveHelmReleaseRepoInjectionToken } from "#helm/charts/contracts.ts";
import {
  hideHelmReleaseDetailsPanelInjectionToken,
  releasesInjectionToken,
  requestDetailedHelmReleaseInjectionToken,
  requestHelmReleaseConfigurationInjectionToken,
  requestHelmReleaseUpdateInjectionToken,
  type SelectedHelmRelease,
  showUpgradeChartTabInjectionToken,
} from "../contracts.ts";
import { ReleaseDetailsModel } from "./release-details-model.tsx";
import { createValuesDraft } from "./values-drafts.ts";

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

    const model = new ReleaseDetailsModel({
      name,
      namespace,
      draft: createValuesDraft({ clusterId, name, namespace, tabId }),
      requestDetailedHelmRelease: withTryForResult(
        di.inject(requestDetailedHelmReleaseInjectionToken, clusterId),
      ),
      requestHelmReleaseConfiguration: withTryForResult(
        di.inject(requestHelmReleaseConfigurationInjectionToken, clusterId),
      ),
      updateRelease: withTryForResult(di.inject(requestHelmReleaseUpdateInjectionToken, clusterId)),
      resolveHelmReleaseRepo: di.inject(resolveHelmReleaseRepoInjectionToken),
      showErrorNotification: showError,
      showSuccessNotification: di.inject(showSuccessNotificationInjectionToken),
      showUpgradeChartTab: di.inject(showUpgradeChartTabInjectionToken, clusterId),
      hideHelmReleaseDetails: di.inject(hideHelmReleaseDetailsPanelInjectionToken, tabId),
    });

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        releases.value.get();
        await model.load();

        return model;
      },
      betweenUpdates: "show-latest-value",
    });
  },
});
