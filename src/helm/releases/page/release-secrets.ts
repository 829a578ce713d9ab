/*
 * Boils the Helm release secrets of a cluster down to one string that observers can compare to
 * notice a change. It watches the secrets of the whole cluster, and turns to single namespaces
 * when that request has failed. Secrets contribute their identity and version, not their content.
 */
import { computed, type IObservableValue, observable } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { isLoading, type Loadable } from "#core/utilities/reactive/loadable.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { clusterAllowedNamespacesInjectionToken } from "#kube/clusters/contracts.ts";
import { kubeMetadataApiInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { Secret } from "#kube/kinds/secret/secret.ts";
import {
  namespacesToFetchInjectionToken,
  selectReadableNamespaces,
} from "#kube/namespaces/contracts.ts";
import { kubernetesNamespacedResourcesForClusterInjectionToken } from "#kube/resource-sources/contracts.ts";

type Secrets = Loadable<Result<readonly Secret[]>>;

/** Nothing while there are none to be seen, whatever the reason. */
const sign = (secrets: Secrets): string =>
  isLoading(secrets) || !secrets.value.isOk
    ? ""
    : secrets.value.value
        .map(({ metadata }) => `${metadata.uid}@${metadata.resourceVersion}`)
        .toSorted()
        .join(",");

/**
 * Changes whenever helm has changed a release of a cluster, here or elsewhere: helm keeps each revision in a
 * secret. Who may not see those of the whole cluster sees them in some namespaces.
 */
export const helmReleaseSecretsSignatureInjectable = getInjectable({
  id: "release-secrets",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: async (di, clusterId: string) => {
    const getResources = di.inject(
      kubernetesNamespacedResourcesForClusterInjectionToken,
      clusterId,
    );
    // Awaited before the computed value is built, which reads it synchronously later on.
    const namespacesToFetch = await di.inject(namespacesToFetchInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    // One box per namespace, so that computing again passes the same observable and not a new one.
    const namespaces = new Map<string, IObservableValue<readonly string[]>>();
    const options = {
      KubeClass: Secret,
      fieldSelector: "type=helm.sh/release.v1",
      apiOptions: { request: di.inject(kubeMetadataApiInjectionToken, clusterId) },
    };
    const ofCluster = getResources(options);

    const ofNamespace = (name: string) =>
      getResources({
        ...options,
        namespaces: getOrInsertWith(namespaces, name, () =>
          observable.box([name], { deep: false }),
        ),
      });

    // Two secrets give a text like a@5,b@7, sorted so that their order in the answer does not
    // matter.
    return computed(() => {
      const secrets = ofCluster.get();

      // While the cluster's secrets are loading the result is empty and no namespace is asked.
      // Namespaces are joined by semicolons, and one with nothing to show leaves its place empty,
      // as in a@5;;b@7.
      return !isLoading(secrets) && !secrets.value.isOk
        ? selectReadableNamespaces(namespacesToFetch.get(), allowedNamespaces.get())
            .map((name) => sign(ofNamespace(name).get()))
            .join(";")
        : sign(secrets);
    });
  },
});
