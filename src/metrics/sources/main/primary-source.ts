/*
 * Keeps one computed value per cluster that follows the user's preference and, while that is
 * automatic, the enabled state of sources.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { metricsSourceUserPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { metricsSourceInjectionToken } from "../contracts.ts";

/** The source that serves a cluster: the chosen one, else the first that can. */
export const primaryMetricsSourceForClusterInjectable = getInjectable({
  id: "primary-metrics-source-for-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const preference = di.inject(metricsSourceUserPreferenceInjectionToken, clusterId);
    const sources = di.injectMany(metricsSourceInjectionToken, clusterId);

    return computed(() => {
      if (preference.isNone()) {
        return undefined;
      }

      // With priorities 10, 20 and 30 and the first one disabled, the second serves and the third
      // is not looked at. A chosen source serves even while it is disabled, and an unknown id
      // gives undefined.
      return preference.isAuto()
        ? sources
            .toSorted((one, other) => one.priority - other.priority)
            .find(({ enabled }) => enabled.get())
        : sources.find(({ id }) => id === preference.getSelectedId());
    });
  },
});
