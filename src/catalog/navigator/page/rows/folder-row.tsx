/*
 * Draws a folder's row from what its caller passes in, filling the gaps with defaults: no icon
 * leaves out the left container, and a null or undefined name falls back to the node's registered
 * name. The caller's children come before the drilling control.
 */
import { observer } from "mobx-react";
import {
  isSubTreeRootInjectionToken,
  onNavigatorFolderClickInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  DrillDownIcon,
  DrillOutButton,
  LeftIconContainer,
  NavigatorFolderRow,
  type NavigatorFolderRowProps,
  NavigatorNodeName,
  NavigatorNodeWrapperComponent,
  RightIconContainer,
} from "./contracts.ts";

export const navigatorFolderRow = getInjectableComponent2({
  id: "navigator-folder-row-component",
  injectionToken: NavigatorFolderRow,
  Component: observer(({ node, tree, icon, name, children }: NavigatorFolderRowProps) => {
    const onClick = useInject(onNavigatorFolderClickInjectionToken);
    // Exactly one drilling control is shown: out when the node is the root of the shown subtree,
    // otherwise in, also when there is no predicate yet.
    const isDrilledIn = useInject(isSubTreeRootInjectionToken).get()?.(node);

    return (
      <NavigatorNodeWrapperComponent node={node} tree={tree} $onClick={() => onClick(node)}>
        {icon && <LeftIconContainer>{icon}</LeftIconContainer>}
        {name ?? <NavigatorNodeName node={node} />}
        <RightIconContainer>
          {children}
          {isDrilledIn ? <DrillOutButton node={node} /> : <DrillDownIcon nodeId={node.id} />}
        </RightIconContainer>
      </NavigatorNodeWrapperComponent>
    );
  }),
});
