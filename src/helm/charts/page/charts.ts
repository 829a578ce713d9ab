import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  type HelmChart,
  helmChartsInjectionToken,
  requestHelmChartsInjectionToken,
} from "../contracts.ts";

export const helmChartsInjectable = getInjectable({
  id: "helm-charts",
  injectionToken: helmChartsInjectionToken,
  instantiate: (di) => {
    const requestCharts = di.inject(requestHelmChartsInjectionToken);
    const showErrorNotification = di.inject(showErrorNotificationInjectionToken);

    return asyncComputed<readonly HelmChart[] | undefined>({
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
  },
});
