/*
 * Gives clusters the name from clusterDisplayNameInjectionToken in two places of the catalog: as
 * the label of context entities and as the display name of cluster entities. The second injects
 * the function that the first makes, so both follow the same rule.
 */
import {
  entityDisplayNameRegistrationInjectionToken,
  entityLabelInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  clusterEntityKind,
  kubernetesClusterContextKind,
} from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";

/** The catalog knows the name of the context. Users know the cluster by the name that they have given it. */
export const getNameOfClusterEntityInjectable = getInjectable({
  id: "get-name-of-cluster-entity",
  injectionToken: entityLabelInjectionToken.for(kubernetesClusterContextKind),
  // The name is looked up on each call, not held. Only null or undefined falls back to the name in
  // the metadata.
  instantiate:
    (di) =>
    ({ metadata: { id, name } }: Entity) =>
      di.inject(clusterDisplayNameInjectionToken, id).get() ?? name,
});

export const clusterDisplayNameRegistrationInjectable = getInjectable({
  id: "cluster-display-name-registration",
  injectionToken: entityDisplayNameRegistrationInjectionToken,
  instantiate: (di) => ({
    ...clusterEntityKind,
    getDisplayName: di.inject(getNameOfClusterEntityInjectable),
  }),
});
