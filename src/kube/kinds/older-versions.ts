/*
 * Maps outdated API versions of two kinds to the current one. Each normalizer is an injectable
 * under the token for its kind and compares the whole text of group and version, so a version that
 * isn't listed comes back unchanged.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { cronJobKind, ingressClassKind } from "#kube/kind-registry/contracts.ts";
import { normalizeApiVersionForKindInjectionToken } from "#kube/kind-registry/lookups/contracts.ts";

/** Files and extensions of earlier days name these kinds in versions that no cluster serves any more. */
const getNormalizer = (
  id: string,
  kind: typeof cronJobKind,
  olderVersions: readonly string[],
  current: string,
) =>
  getInjectable({
    id,
    injectionToken: normalizeApiVersionForKindInjectionToken.for(kind),
    // For a CronJob, "batch/v2alpha1" becomes "batch/v1", while "batch/v1" itself passes through.
    instantiate: () => (apiVersion: string) =>
      olderVersions.includes(apiVersion) ? current : apiVersion,
  });

export const apiVersionNormalizerForCronJobInjectable = getNormalizer(
  "api-version-normalizer-for-cron-job",
  cronJobKind,
  ["batch/v1beta1", "batch/v2alpha1"],
  "batch/v1",
);

export const apiVersionNormalizerForIngressClassInjectable = getNormalizer(
  "api-version-normalizer-for-ingress-class",
  ingressClassKind,
  ["networking.k8s.io/v1beta1"],
  "networking.k8s.io/v1",
);
