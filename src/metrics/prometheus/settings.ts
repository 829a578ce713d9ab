/*
 * Keeps two settings for each cluster in persisted observable boxes: whether requests to
 * Prometheus use HTTPS, and the path they start with. Until something is stored, they are off and
 * empty.
 */
import { observable } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  pathPrefixPrometheusSettingInjectionToken,
  useHttpsForRequestsPrometheusSettingInjectionToken,
} from "./contracts.ts";

export const useHttpsForRequestsPrometheusSettingInjectable = getInjectable({
  id: "use-https-for-requests-prometheus-setting",
  injectionToken: useHttpsForRequestsPrometheusSettingInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The cluster ID is part of the storage key too, which keeps the stored values of clusters
  // apart. Changing the key would leave values stored under the old one unread.
  instantiate: (di, clusterId: string) =>
    di
      .inject(getPersistedInjectionToken)(
        ["cluster", clusterId, "prometheus-uses-https"],
        observable.box(false, { deep: false }),
      )
      .promise(),
});

export const pathPrefixPrometheusSettingInjectable = getInjectable({
  id: "path-prefix-prometheus-setting",
  injectionToken: pathPrefixPrometheusSettingInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) =>
    di
      .inject(getPersistedInjectionToken)(
        ["cluster", clusterId, "prometheus-path-prefix"],
        observable.box("", { deep: false }),
      )
      .promise(),
});
