/*
 * Remembers for each cluster where the user has the chart of a release. The places are in a
 * persisted map of that cluster, and both functions wait until it is loaded before they read or
 * write.
 */
import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { helmReleaseChartLocationsInjectionToken } from "../contracts.ts";

export const helmReleaseChartLocationsInjectable = getInjectable({
  id: "helm-release-chart-locations",
  injectionToken: helmReleaseChartLocationsInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getLocations = () =>
      di
        .inject(getPersistedInjectionToken)(
          ["helm-release-chart-locations", clusterId],
          observable.map<string, string>([], { deep: false }),
        )
        .promise();

    return {
      // Neither namespaces nor release names can hold a slash, so "a/b" can only mean the release
      // b in the namespace a. A release without a remembered place gives undefined.
      recall: async (namespace, name) => (await getLocations()).get(`${namespace}/${name}`),
      remember: async (namespace, name, location) => {
        const locations = await getLocations();
        runInAction(() => locations.set(`${namespace}/${name}`, location));
      },
    };
  },
});
