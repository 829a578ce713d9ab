/*
 * Keeps the list of charts and decides when it is requested again: after a repository has been
 * added, and on a refresh. Invalidating the list is the one way to renew it, and the former charts
 * stay visible until the new ones arrive.
 */
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  onCustomHelmRepoSubmittedInjectionToken,
  refreshHelmRepositoriesInjectionToken,
} from "#helm/repositories/contracts.ts";
import {
  type HelmChart,
  helmChartsInjectionToken,
  requestHelmChartsInjectionToken,
} from "../contracts.ts";

export const helmChartsInjectable = provide(helmChartsInjectionToken, (di) => {
  const requestCharts = di.inject(requestHelmChartsInjectionToken);
  const showErrorNotification = di.inject(showErrorNotificationInjectionToken);

  return asyncComputed<readonly HelmChart[] | undefined>({
    // The error is told to the user here and an empty list returned, so the list counts as loaded
    // instead of staying undefined.
    getValueFromObservedPromise: async () => {
      try {
        return await requestCharts();
      } catch (error) {
        showErrorNotification(`Failed to list Helm charts: ${formatUnknownError(error)}`, {
          id: "helm charts",
        });

        return [];
      }
    },
    betweenUpdates: "show-latest-value",
  });
});

/** The listing of what the user has just added. */
export const listChartsOfNewRepositoryInjectable = getInjectable({
  id: "list-charts-of-new-repository",
  injectionToken: onCustomHelmRepoSubmittedInjectionToken,
  // The instance is the invalidating function itself, which is thus what runs on a submitted
  // repository.
  instantiate: (di) => di.inject(helmChartsInjectionToken).invalidate,
});

/** Shows what has been published meanwhile, and what helm has come to know by itself. */
export const refreshChartsInjectable = make(
  "refresh-helm-charts",
  (di) =>
    async ({ isAskedFor = false } = {}) => {
      const charts = di.inject(helmChartsInjectionToken);
      // The first invalidation shows at once what is known without waiting for the repositories.
      // The second follows only if their refresh reports true, so a refresh that brought nothing
      // costs no further listing.
      charts.invalidate();

      if (await di.inject(refreshHelmRepositoriesInjectionToken)(isAskedFor)) {
        charts.invalidate();
      }
    },
);
