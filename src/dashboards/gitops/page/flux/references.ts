import type { KubeObject } from "#kube/api/kube-object.ts";
import type { FluxReference } from "#kube/kinds/flux/flux-object.ts";

/** That of the kinds of sources. Where a cluster has an earlier one, links lead there. */
export const sourceApiVersion = "source.toolkit.fluxcd.io/v1";

/** Whether an object deploys what a source holds. */
export const referencesThisSource = (
  source: KubeObject,
  object: KubeObject & { readonly getSourceRef: () => FluxReference | undefined },
): boolean => {
  const reference = object.getSourceRef();

  return (
    reference !== undefined &&
    reference.kind === source.kind &&
    reference.name === source.getName() &&
    (reference.namespace ?? object.getNs()) === source.getNs()
  );
};
