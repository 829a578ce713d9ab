/*
 * Lets cluster entities be renamed from the navigator. One registration receives the new name and
 * stores it as the cluster's display name. The other adds a Rename row to the dropdown menu of
 * cluster items, which only starts the renaming of its entity and leaves the storing to the first.
 */
import {
  onEntityRenameRegistrationInjectionToken,
  startRenamingEntityInjectionToken,
} from "#catalog/entities/contracts.ts";
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { setClusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";

export const renameClusterInjectable = getInjectable({
  id: "rename-cluster",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => ({
    ...clusterEntityKind,
    // A name equal to the one in the metadata is passed on as undefined, so it is not stored as a
    // display name of its own. With the metadata name "minikube", entering "dev" sets "dev" and
    // entering "minikube" sets undefined.
    onRename: async ({ metadata }, name) =>
      di.inject(
        setClusterDisplayNameInjectionToken,
        metadata.id,
      )(name === metadata.name ? undefined : name),
  }),
});

export const renameClusterMenuItemBunch = getEntityMenuItemInjectableBunch({
  id: "rename-cluster-menu-item",
  appliesTo: clusterEntityKind,
  orderNumber: navigatorItemDropDownMenuOrderNumbers.item + 10,
  Component: ({ entity }) => {
    const startRenaming = useInject(startRenamingEntityInjectionToken);

    return (
      <DropDownMenuAction
        $onClick={() => startRenaming(entity)}
        trailing={<small aria-hidden>F2</small>}
      >
        Rename
      </DropDownMenuAction>
    );
  },
});
