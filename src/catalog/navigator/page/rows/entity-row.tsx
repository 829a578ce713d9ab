/*
 * Draws the row of an entity and the parts of it that depend on that entity: its name and its
 * commands. EntityRow asks the tree whether the node is internal and routes clicks by that answer,
 * to the folder handling or to selection and the entity's own handlers. The name is a component
 * registered under a token, so folder rows can show it too; it swaps itself for an input while an
 * entity is being created or renamed. Because the components are observers, what they read through
 * get() while rendering redraws them when it changes.
 */
import { observer } from "mobx-react";
import { isCreatePlaceholderEntity } from "#catalog/create-placeholder/contracts.ts";
import {
  canCreateEntityInjectionToken,
  canRenameEntityInjectionToken,
  entityAddTooltipInjectionToken,
  entityContextualDisplayNameInjectionToken,
  onEntityClickInjectionToken,
  onEntityDoubleClickInjectionToken,
  onEntityMiddleClickInjectionToken,
  renamingEntityIdInjectionToken,
} from "#catalog/entities/contracts.ts";
import {
  isSubTreeRootInjectionToken,
  type NavigatorNode,
  type NavigatorNodeProps,
  navigatorNodeTooltipInjectionToken,
  startWatchingForChildrenInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject, useInject2 } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { AddIcon } from "#ui/components/icons/named-icons.tsx";
import { NavigatorHoverCommands } from "#ui/components/navigator-items/hover-commands.tsx";
import { NavigatorItemName } from "#ui/components/navigator-items/navigator-items.tsx";
import { creatingInjectable } from "../creating.ts";
import { clickFolderInjectable } from "../folder-clicks.ts";
import {
  DrillDownIcon,
  DrillOutButton,
  LeftIconContainer,
  NavigatorIconLeft,
  NavigatorIconRight,
  NavigatorIconRightWhenExamining,
  NavigatorNodeCreateInput,
  NavigatorNodeName,
  NavigatorNodeRenameInput,
  NavigatorNodeWrapperComponent,
  RightIconContainer,
} from "./contracts.ts";

/** The name and the tooltip of an entity's row. */
export const navigatorTextsInjectable = make("navigator-texts", (di) => {
  // Both are injected once, while the function returned below looks the tooltip up on each call,
  // so it follows the registrations of the moment.
  const getDisplayName = di.inject(entityContextualDisplayNameInjectionToken);
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);

  // Uses just the first tooltip registered for the entity's kind. Without a registration, or when
  // it returns null or undefined, the name doubles as the tooltip.
  return (entity: Entity) => {
    const name = getDisplayName(entity);
    const [getTooltip] = computedInjectMany(
      navigatorNodeTooltipInjectionToken.for(entity.kind),
    ).get();

    return { name, tooltip: getTooltip?.(entity) ?? name };
  };
});

/** The row of an entity whose kind has no row of its own. */
export const EntityRow = observer(({ node, tree }: NavigatorNodeProps) => {
  const entity = node.value;
  const clickFolder = useInject(clickFolderInjectable);
  const onClick = useInject(onEntityClickInjectionToken);
  const onDoubleClick = useInject(onEntityDoubleClickInjectionToken);
  const onMiddleClick = useInject(onEntityMiddleClickInjectionToken);
  // Gives a function that promises the starter, so nothing is awaited while rendering; the double
  // click below asks for it.
  const getStartWatching = useInject2(startWatchingForChildrenInjectionToken);
  // The tree decides what counts as a folder, not the entity's kind, so one kind can behave either
  // way depending on its node.
  const isFolder = tree.isInternal(node);

  return (
    <NavigatorNodeWrapperComponent
      node={node}
      tree={tree}
      $onClick={() => {
        // A folder's click goes to clickFolder alone: neither tree.select nor onClick is called
        // here for it. For other nodes the selection comes first, then the entity's handler.
        if (isFolder) {
          clickFolder(node);
        } else {
          tree.select(node.id);
          onClick(entity);
        }
      }}
      $onDoubleClick={() => {
        // Starts watching just for a folder that is closed at this moment. A browser sends its
        // clicks before the double click, so $onClick has already run by now.
        if (isFolder && !tree.isOpen(node.id)) {
          void getStartWatching().then((start) => start(node.id));
        }

        // Runs for folders and leaves alike, and does not wait for the watching to start.
        onDoubleClick(entity);
      }}
      {...(!isFolder && { $onMiddleClick: () => onMiddleClick(entity) })}
    >
      <LeftIconContainer>
        <NavigatorIconLeft node={node} />
      </LeftIconContainer>
      <NavigatorNodeName node={node} />
      <RightIconContainer>
        {/* What is always there stays where the pointer goes to it. */}
        <HoverCommands node={node} tree={tree} />
        <NavigatorIconRight node={node} />
      </RightIconContainer>
    </NavigatorNodeWrapperComponent>
  );
});

/**
 * Picks one of three forms in a fixed order: a placeholder always gets the input for creating,
 * then comes the input for renaming, then the plain name. The placeholder test is first, so a
 * placeholder can't end up in the renaming input.
 */
export const navigatorNodeName = getInjectableComponent2({
  id: "navigator-node-name-component",
  injectionToken: NavigatorNodeName,
  Component: observer(({ node }: { readonly node: NavigatorNode }) => {
    const entity = node.value;
    // The hooks stand before the early returns so that React meets them in the same order on each
    // render, even when an input is shown and the texts go unused.
    const { name, tooltip } = useInject(navigatorTextsInjectable)(entity);
    const canRename = useInject(canRenameEntityInjectionToken);
    const renamingEntityId = useInject(renamingEntityIdInjectionToken);

    if (isCreatePlaceholderEntity(entity)) {
      return <NavigatorNodeCreateInput entity={entity} node={node} />;
    }

    // Both must hold: an entity whose id is set for renaming but which canRename refuses keeps its
    // plain name.
    if (renamingEntityId.get() === node.id && canRename(entity)) {
      return <NavigatorNodeRenameInput entity={entity} />;
    }

    return (
      <NavigatorItemName
        name={name}
        tooltip={tooltip}
        data-testid={`entity-name-of-${entity.metadata.id}`}
      />
    );
  }),
});

/**
 * The add and drill-down icons sit inside the part that shows on examined rows. The button for
 * drilling out sits beside it, so it stays visible on the root of the shown subtree without
 * hovering.
 */
const HoverCommands = observer(({ node, tree }: NavigatorNodeProps) => {
  const entity = node.value;
  const canCreate = useInject(canCreateEntityInjectionToken);
  const getAddTooltip = useInject(entityAddTooltipInjectionToken);
  const { start: startCreating } = useInject(creatingInjectable);
  // The observable may hold no predicate; the result is then undefined, which counts as not
  // drilled in, and an internal node offers to drill down.
  const isDrilledIn = useInject(isSubTreeRootInjectionToken).get()?.(node);

  return (
    <>
      <NavigatorHoverCommands data-hoverable-entity-test={entity.metadata.id}>
        <NavigatorIconRightWhenExamining node={node} />
        {canCreate(entity) && (
          <AddIcon
            $size="s"
            $interactive
            $tooltip={{ contentText: getAddTooltip(entity), position: "right" }}
            $onClick={() => startCreating(entity)}
            data-create-entity-test={node.id}
          />
        )}
        {tree.isInternal(node) && !isDrilledIn && <DrillDownIcon nodeId={node.id} />}
      </NavigatorHoverCommands>
      {isDrilledIn && <DrillOutButton node={node} />}
    </>
  );
});
