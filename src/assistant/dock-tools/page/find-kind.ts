/*
 * Looks up the kind registered under a plural name and derives its API version from the base path
 * registered for that kind.
 */
import { make } from "#core/container/injectable.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import {
  getKubernetesApiVersion,
  type KubeResourceKind,
  type KubernetesApiVersion,
} from "#kube/kind-registry/contracts.ts";
import {
  kubeResourceKindByPluralNameInjectionToken,
  resourceApiBaseForKindInjectionToken,
} from "#kube/kind-registry/lookups/contracts.ts";

/** Gives the kind of "pods", and throws for a name that no kind has. */
export const findKindInjectable = make(
  "find-kind-for-ai-tool",
  (di) =>
    (
      resourceType: string,
    ): { readonly kind: KubeResourceKind; readonly apiVersion: KubernetesApiVersion } => {
      // An unknown name gives an empty list here, which allows the error below to name the type
      // that was asked for.
      const [kind] = di.injectMany(kubeResourceKindByPluralNameInjectionToken.for(resourceType));

      if (!kind) {
        throw new Error(`Unknown resource type "${resourceType}"`);
      }

      const api = parseKubeApi(di.inject(resourceApiBaseForKindInjectionToken.for(kind)));

      // "v1", the version of the core group in Kubernetes, stands in when the path cannot be
      // parsed.
      return { kind, apiVersion: getKubernetesApiVersion(api?.apiVersionWithGroup ?? "v1") };
    },
);
