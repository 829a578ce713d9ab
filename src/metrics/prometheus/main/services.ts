/*
 * Lists services over the API of the cluster, in one request where the user may watch all
 * namespaces and otherwise in one per allowed namespace. Calls that come while a list is on its
 * way get the same promise. Nothing is kept after that, so a later call sees new services.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
} from "#kube/clusters/contracts.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";

/**
 * Only what is read of a service. The list is cast to this without a check.
 */
export type ServiceOfCluster = {
  readonly metadata: {
    readonly name: string;
    readonly namespace: string;
    readonly labels?: Readonly<Record<string, string>>;
  };
  readonly spec?: {
    readonly ports?: readonly { readonly name?: string; readonly port: number }[];
  };
};

type Services = Promise<Result<readonly ServiceOfCluster[]>>;

/** Lists the services that the user may see. All who look for one at the same time share the answer. */
export const listServicesInjectable = getInjectable({
  id: "list-services-for-prometheus",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(kubeFetchJsonInjectionToken, clusterId);
    const seesAll = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    // Set only while a request runs.
    let pending: Services | undefined;

    const listAt = async (path: string): Services =>
      result.map(await fetchJson(path), (list) => (list as { items: ServiceOfCluster[] }).items);

    const list = async (): Services => {
      if (seesAll.get()) {
        return listAt("/api/v1/services");
      }

      // One namespace that fails does not spoil the rest: of three with one refused, the services
      // of the other two are given.
      const { values, errors } = result.split(
        await Promise.all(
          (allowedNamespaces.get() ?? []).map((namespace) =>
            listAt(`/api/v1/namespaces/${namespace}/services`),
          ),
        ),
      );

      // An error only if nothing succeeded. Without any allowed namespace the list is empty, and
      // that is no error.
      return values.length === 0 && errors.length > 0
        ? result.error(errors[0])
        : result.ok(values.flat());
    };

    return (): Services => {
      // Cleared on success and failure alike, so a failed list is not handed to later callers.
      pending ??= list().finally(() => {
        pending = undefined;
      });

      return pending;
    };
  },
});
