/*
 * Gives cluster pages and groups their display names and tooltips. A name is the entity's metadata
 * name, followed by a cluster suffix when it is asked for free of context. That suffix is found by
 * climbing the parents up to the cluster, whereas tooltips take the cluster id straight from the
 * spec.
 */
import { entityDisplayNameRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorNodeTooltipInjectionToken } from "#catalog/navigator/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  isKubernetesClusterContext,
  kubernetesClusterContextCustomResourceGroupKind,
  kubernetesClusterContextGroupKind,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import {
  type Entity,
  entityApiVersion,
  getEntityInjectionToken,
} from "#kube/entities/contracts.ts";

/** " - minikube" for what is in that cluster. */
export const findParentKubernetesClusterContextDisplayNameInjectable = make(
  "find-parent-kubernetes-cluster-context-display-name",
  (di) => {
    const getEntity = di.inject(getEntityInjectionToken);

    return (entity: Entity): string => {
      let current: Entity | undefined = entity;

      // The entity itself is tested first, so a cluster gets a suffix with its own name. A null
      // parentId, or a lookup that gives undefined, ends the climb without a cluster.
      while (current && !isKubernetesClusterContext(current)) {
        const { parentId }: Entity["metadata"] = current.metadata;
        current = parentId === null ? undefined : getEntity(parentId).get();
      }

      if (!current) {
        // An empty suffix lets callers append the result without testing it.
        return "";
      }

      const { id, name } = current.metadata;

      // The display name is injected only here because the cluster's id is not known before the
      // climb ends. The metadata name steps in when the display name is null or undefined, but not
      // when it is an empty string. A cluster "kind-dev" shown as "Dev" gives " - Dev", and " -
      // kind-dev" if it has no display name.
      return ` - ${di.inject(clusterDisplayNameInjectionToken, id).get() ?? name}`;
    };
  },
);

const getNameInjectable = (id: string, kind: string) =>
  getInjectable({
    id,
    injectionToken: entityDisplayNameRegistrationInjectionToken,
    instantiate: (di) => {
      const getClusterSuffix = di.inject(findParentKubernetesClusterContextDisplayNameInjectable);

      return {
        apiVersion: entityApiVersion,
        kind,
        getDisplayName: (entity: Entity, isContextFree: boolean) => {
          // A registration answers only for its own kind. An entity of another kind makes it throw
          // instead of getting a name.
          if (entity.kind !== kind) {
            throw new Error(`Expected kind of "${kind}", got "${entity.kind}"`);
          }

          // A page "Pods" in the cluster "minikube" reads "Pods" in its place and "Pods -
          // minikube" when free of context. The parents are climbed only in the second case.
          return `${entity.metadata.name}${isContextFree ? getClusterSuffix(entity) : ""}`;
        },
      };
    },
  });

export const resourcePageNameInjectable = getNameInjectable(
  "kubernetes-resource-kind-context-free-display-name",
  kubernetesResourceDescriptorKind,
);

export const customResourcePageNameInjectable = getNameInjectable(
  "kubernetes-generic-crd-resource-kind-context-free-display-name",
  kubernetesGenericCrdResourceDescriptorKind,
);

export const groupNameInjectable = getNameInjectable(
  "kubernetes-cluster-context-group-context-free-display-name",
  kubernetesClusterContextGroupKind,
);

export const customResourceGroupNameInjectable = getNameInjectable(
  "kubernetes-cluster-context-custom-resource-group-context-free-display-name",
  kubernetesClusterContextCustomResourceGroupKind,
);

const getTooltipInjectable = (id: string, kind: string) =>
  getInjectable({
    id,
    injectionToken: navigatorNodeTooltipInjectionToken.for(kind),
    instantiate:
      (di) =>
      ({ metadata, spec }) => {
        // Nothing checks this cast, so each kind given to the factory must keep a clusterId in its
        // spec.
        const { clusterId } = spec as { readonly clusterId: string };

        return `${metadata.name} - ${di.inject(clusterDisplayNameInjectionToken, clusterId).get()}`;
      },
  });

export const resourcePageTooltipInjectable = getTooltipInjectable(
  "resource-descriptor-tooltip-label",
  kubernetesResourceDescriptorKind,
);

export const customResourcePageTooltipInjectable = getTooltipInjectable(
  "generic-crd-resource-descriptor-tooltip-label",
  kubernetesGenericCrdResourceDescriptorKind,
);

export const groupTooltipInjectable = getTooltipInjectable(
  "cluster-context-group-tooltip-label",
  kubernetesClusterContextGroupKind,
);
