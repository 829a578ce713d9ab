import type { ComponentProps, ComponentType, ReactNode } from "react";
import type { NavigatorNodeProps } from "#catalog/navigator/contracts.ts";
import { navigatorItemDropDownMenuKind } from "#catalog/navigator-items/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { Entity, EntityKind } from "#kube/entities/contracts.ts";
import { getDropDownMenuItemsInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import type { ClickableDiv, Div } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";

// What the rows of entities are made of, for those who draw the rows of their own kinds

type ElementProps = ComponentProps<typeof Div>;

type NavigatorNodeContainerProps = ComponentProps<typeof ClickableDiv> & NavigatorNodeProps;

/** A whole row, which begins by telling whether it is open. */
export const NavigatorNodeWrapperComponent =
  getInjectionTokenComponent2<NavigatorNodeContainerProps>({ id: "navigator-node-wrapper" })();

/** A whole row that has its own way to begin. */
export const NavigatorNodeContainer = getInjectionTokenComponent2<NavigatorNodeContainerProps>({
  id: "navigator-node-container",
})();

export type NavigatorFolderRowProps = NavigatorNodeProps & {
  readonly icon?: ReactNode;
  /** Takes the place of the entity's name. */
  readonly name?: ReactNode;
  /** What stands at the end of the row. */
  readonly children: ReactNode;
};

/** The row of a folder that can be drilled into. */
export const NavigatorFolderRow = getInjectionTokenComponent2<NavigatorFolderRowProps>({
  id: "navigator-folder-row",
})();

export const LeftIconContainer = getInjectionTokenComponent2<ElementProps>({
  id: "navigator-left-icon-container",
})();

export const RightIconContainer = getInjectionTokenComponent2<ElementProps>({
  id: "navigator-right-icon-container",
})();

export const navigatorLeftIconSize: TShirtSize = "m";

type OfNode = Pick<NavigatorNodeProps, "node">;

/** The name of the node's entity, or the field in which the user changes it. */
export const NavigatorNodeName = getInjectionTokenComponent2<OfNode>({
  id: "navigator-node-name",
})();

/** The icons that are registered for the node's entity. */
export const NavigatorIconLeft = getInjectionTokenComponent2<OfNode>({
  id: "navigator-icon-left",
})();

export const NavigatorIconRight = getInjectionTokenComponent2<OfNode>({
  id: "navigator-icon-right",
})();

export const NavigatorIconRightWhenExamining = getInjectionTokenComponent2<OfNode>({
  id: "navigator-icon-right-when-examining",
})();

/** Makes the folder with this uid all that the navigator shows. */
export const DrillDownIcon = getInjectionTokenComponent2<{ readonly nodeId: string }>({
  id: "navigator-drill-down-icon",
})();

/** Shows again what is around the folder that the user has drilled into. */
export const DrillOutButton = getInjectionTokenComponent2<OfNode>({
  id: "navigator-drill-out-button",
})();

export const OpenTreeIndicator = getInjectionTokenComponent2<{ readonly id: string }>({
  id: "navigator-open-tree-indicator",
})();

export const CollapsedTreeIndicator = getInjectionTokenComponent2<{ readonly id: string }>({
  id: "navigator-collapsed-tree-indicator",
})();

export const LeafIndicator = getInjectionTokenComponent2<ElementProps>({
  id: "navigator-leaf-indicator",
})();

export const LoadingIndicator = getInjectionTokenComponent2<ElementProps>({
  id: "navigator-loading-indicator",
})();

/** Shown in the place of the name while the user changes it. */
export const NavigatorNodeRenameInput = getInjectionTokenComponent2<{ readonly entity: Entity }>({
  id: "navigator-node-rename-input",
})();

/** Takes the name of an entity that is to be created. */
export const NavigatorNodeCreateInput = getInjectionTokenComponent2<
  OfNode & { readonly entity: Entity }
>({ id: "navigator-node-create-input" })();

// The menu of an entity's row

type EntityMenuItem = {
  readonly id: string;
  readonly appliesTo: EntityKind;
  readonly orderNumber: number;
  readonly Component: ComponentType<{ readonly entity: Entity }>;
};

/** Adds a row to the menu of all entities of a kind. */
export const getEntityMenuItemInjectableBunch = ({
  id,
  appliesTo: { apiVersion, kind },
  orderNumber,
  Component,
}: EntityMenuItem) =>
  getDropDownMenuItemsInjectableBunch({
    id,
    kind: navigatorItemDropDownMenuKind,
    instantiate:
      () =>
      ({ entity }) =>
        entity?.apiVersion === apiVersion && entity.kind === kind
          ? { id, orderNumber, Component, componentProps: { entity } }
          : [],
  });

export const getEntityMenuItemsInjectableBunch = (...items: readonly EntityMenuItem[]) =>
  getInjectableBunch(items.map(getEntityMenuItemInjectableBunch));
