/*
 * Supplies the small icons to the left of cluster pages and page groups in the navigator. Two
 * fixed tables map keys to images, and one factory turns an entity kind and a lookup into a
 * registration for that kind. Pages are looked up by id, groups by name.
 */
import { navigatorLeftIconRegistrationInjectionToken } from "#catalog/navigator/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  kubernetesClusterContextGroupKind,
  kubernetesGenericCrdResourceDescriptorKind,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { Icon, type IconProps } from "#ui/components/icons/icon.tsx";

type Image = Pick<IconProps, "material" | "svg">;

/**
 * Shared by the standard and the custom resource pages. An id that is not listed here yields
 * undefined and so no icon.
 */
const pageIcons: Readonly<Record<string, Image>> = {
  "cluster-overview": { material: "dashboard" },
  applications: { svg: "group" },
  nodes: { svg: "nodes" },
  namespaces: { material: "layers" },
  events: { material: "schedule" },
  "cost-monitoring": { material: "paid" },
};

/**
 * Keyed by the group's metadata name, not its id, so a group that is renamed loses its icon until
 * the key here follows.
 */
const groupIcons: Readonly<Record<string, Image>> = {
  Workloads: { svg: "workloads" },
  Config: { svg: "configuration" },
  Network: { svg: "network" },
  Storage: { svg: "storage" },
  Helm: { svg: "helm" },
  "Access Control": { material: "security" },
  "Custom Resources": { material: "extension" },
  "Device Resources": { svg: "gpu" },
  "Security Center": { material: "policy" },
  "Argo CD": { material: "published_with_changes" },
  Flux: { material: "sync_alt" },
};

const getIconInjectable = (
  id: string,
  kind: string,
  getImage: (metadata: Entity["metadata"]) => Image | undefined,
) =>
  getInjectable({
    id,
    injectionToken: navigatorLeftIconRegistrationInjectionToken,
    instantiate: () => ({
      apiVersion: entityApiVersion,
      kind,
      Icon: ({ entity }: { readonly entity: Entity }) => {
        const image = getImage(entity.metadata);

        // The lookup may come back empty, and then undefined is returned instead of an icon
        // element.
        return image && <Icon {...image} size={16} />;
      },
    }),
  });

export const resourcePageIconInjectable = getIconInjectable(
  "kubernetes-resource-leaf-left-icon",
  kubernetesResourceDescriptorKind,
  ({ id }) => pageIcons[id],
);

export const customResourcePageIconInjectable = getIconInjectable(
  "kubernetes-generic-crd-resource-leaf-left-icon",
  kubernetesGenericCrdResourceDescriptorKind,
  ({ id }) => pageIcons[id],
);

export const groupIconInjectable = getIconInjectable(
  "kubernetes-resource-group-left-icon",
  kubernetesClusterContextGroupKind,
  ({ name }) => groupIcons[name],
);
