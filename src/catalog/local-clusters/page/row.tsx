import { observer } from "mobx-react";
import {
  isSubTreeRootInjectionToken,
  type NavigatorNodeProps,
  navigatorNodeComponentInjectionToken,
  onNavigatorFolderClickInjectionToken,
} from "#catalog/navigator/contracts.ts";
import {
  DrillDownIcon,
  DrillOutButton,
  LeftIconContainer,
  NavigatorNodeWrapperComponent,
  navigatorLeftIconSize,
  RightIconContainer,
} from "#catalog/navigator/page/rows/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { localKubeConfigsKind } from "#kube/kubeconfigs/contracts.ts";
import { ComputerIcon } from "#ui/components/icons/named-icons.tsx";
import { NavigatorHoverCommands } from "#ui/components/navigator-items/hover-commands.tsx";
import { NavigatorItemName } from "#ui/components/navigator-items/navigator-items.tsx";
import { AddKubeconfigsButton } from "./add-button.tsx";

export const localClustersNavigatorNode = getInjectableComponent({
  id: "local-clusters-navigator-node-component",
  injectionToken: navigatorNodeComponentInjectionToken.for(localKubeConfigsKind),
  Component: observer(({ node, tree }: NavigatorNodeProps) => {
    const onClick = useInject(onNavigatorFolderClickInjectionToken);
    const isDrilledIn = useInject(isSubTreeRootInjectionToken).get()?.(node);

    return (
      <NavigatorNodeWrapperComponent
        node={node}
        tree={tree}
        $onClick={() => onClick(node)}
        data-local-clusters-navigator-node-test
      >
        <LeftIconContainer>
          <ComputerIcon $size={navigatorLeftIconSize} />
        </LeftIconContainer>
        <NavigatorItemName name="Local Kubeconfigs" tooltip="Local Kubeconfigs" />
        <RightIconContainer>
          <NavigatorHoverCommands>
            <AddKubeconfigsButton />
            {!isDrilledIn && <DrillDownIcon nodeId={node.id} />}
          </NavigatorHoverCommands>
          {isDrilledIn && <DrillOutButton node={node} />}
        </RightIconContainer>
      </NavigatorNodeWrapperComponent>
    );
  }),
});
