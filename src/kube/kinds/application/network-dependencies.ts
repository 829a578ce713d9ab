import { isDefined } from "#core/utilities/values/defined.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { type Ingress, ingressStoreInjectionToken } from "#kube/kinds/ingress/ingress.ts";
import { type Service, serviceStoreInjectionToken } from "#kube/kinds/service/service.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import type { Application } from "./application.ts";

/** The objects that lead to pods from elsewhere. */
export type NetworkDependencies = {
  readonly services: readonly Service[];
  readonly ingresses: readonly Ingress[];
};

/** All there are in a namespace. */
export const networkOfNamespace = declareIndex({
  id: "network-of-namespace",
  names: ["namespace"],
  stores: [serviceStoreInjectionToken, ingressStoreInjectionToken],
  find: ([services, ingresses], { namespace }): NetworkDependencies => ({
    services: getItemsByNamespace(services, namespace),
    ingresses: getItemsByNamespace(ingresses, namespace),
  }),
});

export const networkOfNamespaceForInjectionToken = networkOfNamespace.forInjectionToken;

/** The services that the pods of an application answer for, and the ingresses that lead to those. */
export const getNetworkDependencies = (
  application: Application,
  { services, ingresses }: NetworkDependencies,
): NetworkDependencies => {
  const labelsOfPods = application
    .getWorkloads()
    .map((workload) => workload.getTemplate().metadata?.labels)
    .filter(isDefined);

  const own = services.filter(({ spec: { selector = {} } }) => {
    const wanted = Object.entries(selector);

    return (
      wanted.length > 0 &&
      labelsOfPods.some((labels) => wanted.every(([name, value]) => labels[name] === value))
    );
  });
  const names = new Set<string | undefined>(own.map((service) => service.getName()));

  return {
    services: own,
    ingresses: ingresses.filter((ingress) =>
      [ingress.getServiceNamePort(), ...ingress.getRouteTargets()].some((target) =>
        names.has(target?.serviceName),
      ),
    ),
  };
};
