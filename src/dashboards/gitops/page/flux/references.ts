import type { KubeObject } from "#kube/api/kube-object.ts";
import type { FluxReference } from "#kube/kinds/flux/flux-object.ts";

/** That of the kinds of sources. Where a cluster has an earlier one, links lead there. */
const sourceApiVersion = "source.toolkit.fluxcd.io/v1";

type WithSource = KubeObject & { readonly getSourceRef: () => FluxReference | undefined };

/** The source of an object, which stands in the same namespace unless the object names another. */
export const getSourceReference = (object: WithSource) => {
  const reference = object.getSourceRef();

  return (
    reference && {
      ...reference,
      apiVersion: reference.apiVersion ?? sourceApiVersion,
      namespace: reference.namespace ?? object.getNs(),
    }
  );
};

/** Whether an object deploys what a source holds. */
export const referencesThisSource = (source: KubeObject, object: WithSource): boolean => {
  const reference = getSourceReference(object);

  return (
    reference !== undefined &&
    reference.kind === source.kind &&
    reference.name === source.getName() &&
    reference.namespace === source.getNs()
  );
};
