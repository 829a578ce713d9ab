/*
 * Draws the navigator's row for the folder of local kubeconfigs, by composing the shared folder
 * row with an icon, a name and the button for adding kubeconfigs.
 */
import {
  type NavigatorNodeProps,
  navigatorNodeComponentInjectionToken,
} from "#catalog/navigator/contracts.ts";
import {
  NavigatorFolderRow,
  navigatorLeftIconSize,
} from "#catalog/navigator/page/rows/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { localKubeConfigsKind } from "#kube/kubeconfigs/contracts.ts";
import { ComputerIcon } from "#ui/components/icons/named-icons.tsx";
import { NavigatorHoverCommands } from "#ui/components/navigator-items/hover-commands.tsx";
import { NavigatorItemName } from "#ui/components/navigator-items/navigator-items.tsx";
import { AddKubeconfigsButton } from "./add-button.tsx";

/**
 * The token is narrowed to the entity kind, which is how this component is tied to nodes of that
 * kind and no others.
 */
export const localClustersNavigatorNode = getInjectableComponent({
  id: "local-clusters-navigator-node-component",
  injectionToken: navigatorNodeComponentInjectionToken.for(localKubeConfigsKind),
  // The node and the tree are handed on untouched, as this component keeps no state of its own.
  Component: ({ node, tree }: NavigatorNodeProps) => (
    <NavigatorFolderRow
      node={node}
      tree={tree}
      icon={<ComputerIcon $size={navigatorLeftIconSize} />}
      name={<NavigatorItemName name="Local Kubeconfigs" tooltip="Local Kubeconfigs" />}
    >
      <NavigatorHoverCommands>
        <AddKubeconfigsButton />
      </NavigatorHoverCommands>
    </NavigatorFolderRow>
  ),
});
