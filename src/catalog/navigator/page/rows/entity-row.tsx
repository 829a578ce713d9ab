import { observer } from "mobx-react";
import {
  entityContextualDisplayNameInjectionToken,
  onEntityClickInjectionToken,
  onEntityDoubleClickInjectionToken,
  onEntityMiddleClickInjectionToken,
} from "#catalog/entities/contracts.ts";
import {
  type NavigatorNodeProps,
  navigatorNodeTooltipInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { NavigatorItemLabel } from "#ui/components/navigator-items/navigator-items.tsx";
import { clickFolderInjectable } from "../folder-clicks.ts";
import { drilledPathInjectable } from "../state.ts";
import {
  DrillDownIcon,
  DrillOutButton,
  LeftIconContainer,
  NavigatorIconLeft,
  NavigatorIconRight,
  NavigatorIconRightWhenExamining,
  NavigatorNodeWrapperComponent,
  RightIconContainer,
} from "./contracts.ts";

/** The name and the tooltip of an entity's row. */
export const navigatorTextsInjectable = getInjectable({
  id: "navigator-texts",
  instantiate: (di) => {
    const getDisplayName = di.inject(entityContextualDisplayNameInjectionToken);
    const computedInjectMany = di.inject(computedInjectManyInjectionToken);

    return (entity: Entity) => {
      const name = getDisplayName(entity);
      const [getTooltip] = computedInjectMany(
        navigatorNodeTooltipInjectionToken.for(entity.kind),
      ).get();

      return { name, tooltip: getTooltip?.(entity) ?? name };
    };
  },
});

/** The row of an entity whose kind has no row of its own. */
export const EntityRow = observer(({ node, tree }: NavigatorNodeProps) => {
  const entity = node.value;
  const { name, tooltip } = useInject(navigatorTextsInjectable)(entity);
  const clickFolder = useInject(clickFolderInjectable);
  const onClick = useInject(onEntityClickInjectionToken);
  const onDoubleClick = useInject(onEntityDoubleClickInjectionToken);
  const onMiddleClick = useInject(onEntityMiddleClickInjectionToken);
  const drilledPath = useInject(drilledPathInjectable).get();
  const isFolder = tree.isInternal(node);
  const isDrilledIn = drilledPath.length > 1 && drilledPath.at(-1)?.metadata.uid === node.id;

  return (
    <NavigatorNodeWrapperComponent
      node={node}
      tree={tree}
      $onClick={() => {
        if (isFolder) {
          clickFolder(node);
        } else {
          tree.select(node.id);
          onClick(entity);
        }
      }}
      $onDoubleClick={() => onDoubleClick(entity)}
      $onMiddleClick={isFolder ? undefined : () => onMiddleClick(entity)}
    >
      <LeftIconContainer>
        <NavigatorIconLeft node={node} />
      </LeftIconContainer>
      <NavigatorItemLabel
        $tooltip={{ contentText: tooltip, position: "right" }}
        data-testid={`entity-name-of-${entity.metadata.id}`}
      >
        {name}
      </NavigatorItemLabel>
      <RightIconContainer>
        <NavigatorIconRight node={node} />
        <div className="hoverCommands" data-hoverable-entity-test={entity.metadata.id}>
          <NavigatorIconRightWhenExamining node={node} />
          {isFolder && !isDrilledIn && <DrillDownIcon nodeId={node.id} />}
        </div>
        {isDrilledIn && <DrillOutButton node={node} />}
      </RightIconContainer>
    </NavigatorNodeWrapperComponent>
  );
});
