import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { isLoading } from "#core/utilities/reactive/loadable.ts";
import { Secret } from "#kube/kinds/secret/secret.ts";
import { kubernetesNamespacedResourcesForClusterInjectionToken } from "#kube/resource-sources/contracts.ts";

/**
 * Changes whenever helm has changed a release of a cluster, here or elsewhere: helm keeps each revision in a
 * secret.
 */
export const releaseSecretsSignatureInjectable = getInjectable({
  id: "release-secrets-signature",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getResources = di.inject(
      kubernetesNamespacedResourcesForClusterInjectionToken,
      clusterId,
    );
    const secrets = getResources({ KubeClass: Secret, fieldSelector: "type=helm.sh/release.v1" });

    return computed(() => {
      const loadable = secrets.get();

      if (isLoading(loadable)) {
        return "loading";
      }

      return loadable.value.isOk
        ? loadable.value.value
            .map(({ metadata }) => `${metadata.uid}@${metadata.resourceVersion}`)
            .toSorted()
            .join(",")
        : "error";
    });
  },
});
