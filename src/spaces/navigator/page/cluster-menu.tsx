/*
 * Adds two entries to the menu of a cluster that a space shares: one shows the agent's install
 * command again, the other takes the cluster out of its space. Both are limited to shared clusters
 * by the same check, turn the navigator item into the same small description of the cluster, and
 * hand that to a dialog. Neither changes anything by itself; the dialogs take over after the
 * click.
 */
import { observer } from "mobx-react";
import { K8sClusterActions, permissionsInjectionToken } from "#account/permissions/contracts.ts";
import { clusterNavigatorItemKind } from "#catalog/clusters/contracts.ts";
import {
  type NavigatorItemOfKind,
  navigatorItemDropDownMenuOrderNumbers,
} from "#catalog/navigator-items/contracts.ts";
import { getNavigatorItemMenuItemInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { isSpacesClusterEntity, type SpacesClusterSpec } from "#spaces/catalog/contracts.ts";
import {
  type ClusterOfSpace,
  openInstallCommandDialogInjectionToken,
  openRemoveClusterDialogInjectionToken,
} from "#spaces/cluster-dialogs/contracts.ts";
import { followedSpaceInjectionToken, getTitleOfSpace } from "#spaces/space-view/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";

const isShared = ({ entity }: { readonly entity?: Entity | undefined }) =>
  entity !== undefined && isSpacesClusterEntity(entity);

/**
 * The cast leans on isShared, which both menu items give as their isVisible. Using this function
 * for an item that has not passed that check could yield an undefined entity and throw at the
 * destructuring.
 */
const toClusterOfSpace = ({ entity }: NavigatorItemOfKind): ClusterOfSpace => {
  const { metadata, spec } = entity as Entity<SpacesClusterSpec>;

  return {
    spaceName: spec?.spaceName ?? "",
    clusterId: metadata.id,
    clusterName: metadata.name,
  };
};

type OfItem = { readonly data: NavigatorItemOfKind };

export const installAgentMenuItem = getNavigatorItemMenuItemInjectableBunch({
  id: "install-agent-menu-item",
  forItemsOfKind: clusterNavigatorItemKind,
  orderNumber: navigatorItemDropDownMenuOrderNumbers.appearance + 20,
  isVisible: isShared,
  Component: ({ data }: OfItem) => {
    const openDialog = useInject(openInstallCommandDialogInjectionToken);

    // The phase is tested here and not in isVisible, so for a shared cluster in any other phase
    // the component renders null.
    return data.entity?.status?.phase === "connection-error" ? (
      <DropDownMenuAction $onClick={() => openDialog(toClusterOfSpace(data))}>
        Install agent
      </DropDownMenuAction>
    ) : null;
  },
});

export const removeFromSpaceMenuItem = getNavigatorItemMenuItemInjectableBunch({
  id: "remove-cluster-from-space-menu-item",
  forItemsOfKind: clusterNavigatorItemKind,
  orderNumber: navigatorItemDropDownMenuOrderNumbers.appearance + 21,
  isVisible: isShared,
  Component: observer(({ data }: OfItem) => {
    const cluster = toClusterOfSpace(data);
    // The space is looked up by the name in the cluster's spec. Until it has loaded, or if loading
    // failed, mayRemove stays falsy and the entry is not shown.
    const space = useInject(followedSpaceInjectionToken, cluster.spaceName).space.get();
    const userId = useInject(ostrelIdUserIdInjectionToken).get() ?? "";
    const permissions = useInject(permissionsInjectionToken);
    const openDialog = useInject(openRemoveClusterDialogInjectionToken);
    // Prefers the display name known for the cluster's id, and uses the entity's own name while
    // there is none.
    const clusterName =
      useInject(clusterDisplayNameInjectionToken, cluster.clusterId).get() ?? cluster.clusterName;
    // The creator's id goes into the permission check along with the role in the space, so the
    // outcome can depend on who shared the cluster. With no creator in the spec, the check gets {}
    // and not a createdById that is undefined.
    const { createdById } = (data.entity as Entity<SpacesClusterSpec>).spec ?? {};
    const mayRemove =
      space?.isOk &&
      space.value.teams &&
      permissions.canK8sCluster(
        K8sClusterActions.DeleteK8sCluster,
        space.value,
        createdById === undefined ? {} : { createdById },
        userId,
      );

    return mayRemove ? (
      <DropDownMenuAction
        $onClick={() =>
          openDialog({ ...cluster, clusterName, spaceTitle: getTitleOfSpace(space.value) })
        }
      >
        Remove from space
      </DropDownMenuAction>
    ) : null;
  }),
});
