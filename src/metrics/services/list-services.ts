/*
 * Lists the services of one cluster, oldest first. Where the whole cluster may be watched it takes
 * one request, and otherwise one request for each allowed namespace, whose answers are put
 * together before they are sorted. Calls that overlap and have the same label selector share one
 * promise, kept in a map until it settles.
 */
import { sortBy } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
} from "#kube/clusters/contracts.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { listServicesInjectionToken, type ServiceOfCluster } from "./contracts.ts";

/**
 * Kubernetes writes timestamps as ISO texts in UTC, so sorting them as texts sorts them by time.
 */
const sortByAge = result.map((services: readonly ServiceOfCluster[]) =>
  sortBy(services, [({ metadata }) => metadata.creationTimestamp ?? ""]),
);

type Services = Promise<Result<readonly ServiceOfCluster[], Error>>;

export const listServicesInjectable = getInjectable({
  id: "list-services-that-user-sees",
  injectionToken: listServicesInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(kubeFetchJsonInjectionToken, clusterId);
    const seesAll = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);

    /** All who look for a service at the same time share the answer. */
    const pending = new Map<string, Services>();

    const list = async (labelSelector: string): Services => {
      // URLSearchParams escapes the selector: "app=web" becomes "?labelSelector=app%3Dweb".
      const query = labelSelector && `?${new URLSearchParams({ labelSelector })}`;

      const listAt = async (path: string): Services =>
        result.map(
          await fetchJson(`${path}/services${query}`),
          (found) => (found as { readonly items: readonly ServiceOfCluster[] }).items,
        );

      // Read at every call, so a change of the setting counts from the next listing on.
      if (seesAll.get()) {
        return listAt("/api/v1");
      }

      const { values, errors } = result.split(
        await Promise.all(
          (allowedNamespaces.get() ?? []).map((namespace) =>
            listAt(`/api/v1/namespaces/${namespace}`),
          ),
        ),
      );

      // One namespace that refuses does not hide the others: with two answers and one error, the
      // two are returned. Without any allowed namespace there is no error either, and the list is
      // empty.
      return values.length === 0 && errors[0] ? result.error(errors[0]) : result.ok(values.flat());
    };

    // The entry is removed on success and on failure alike, so a failed listing is not handed to
    // later callers.
    return (labelSelector = "") =>
      getOrInsertWith(pending, labelSelector, () =>
        list(labelSelector)
          .then(sortByAge)
          .finally(() => pending.delete(labelSelector)),
      );
  },
});
