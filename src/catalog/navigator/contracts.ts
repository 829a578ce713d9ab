import type { IComputedValue } from "mobx";
import type { ComponentType } from "react";
import { getNavigatorItemKind, type NavigatorItem } from "#catalog/navigator-items/contracts.ts";
import {
  getInjectionToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type { Entity, EntityKind } from "#kube/entities/contracts.ts";
import type { TreeApi, TreeNode } from "#ui/components/tree/tree-api.ts";

// The tree on the left of the application window. Its rows are entities of the catalog, and items of kinds
// (`navigator-items/`), which stand in it as entities, too.

/** The kind of the root, under which the top of the tree hangs. */
export const rootNavigatorItemKind = getNavigatorItemKind<NavigatorItem, []>()("root");

/** Its id is the uid of the entity. */
export type NavigatorNode = TreeNode<Entity>;

export type NavigatorNodeProps = {
  readonly node: NavigatorNode;
  readonly tree: TreeApi<Entity>;
};

// What others do with the tree. Each waits until it is known what the user had open.

/** Opens the row of an entity, and what it takes for its children to show. */
export const openNavigatorNodeInjectionToken =
  getServiceInjectionToken<Promise<(uid: string) => void>>("open-navigator-node");

/** Fetches the children of an entity before its row is opened. */
export const startWatchingForChildrenInjectionToken = getServiceInjectionToken<
  Promise<(uid: string) => void>
>("start-watching-for-children");

/** Opens what is above an entity, and moves its row into view. */
export const revealInNavigatorInjectionToken =
  getServiceInjectionToken<Promise<(uid: string, select?: boolean) => Promise<void>>>(
    "reveal-in-navigator",
  );

/** Takes the user to the row of a new entity, by its kind and id, once the catalog has it. Gives the uid. */
export const revealNewEntityInjectionToken =
  getServiceInjectionToken<(kind: string, id: string) => Promise<string | undefined>>(
    "reveal-new-entity",
  );

/** Marks the row of the entity whose page is in front, wherever the tree stands. Without a uid there is none. */
export const markInNavigatorInjectionToken =
  getServiceInjectionToken<(uid: string | undefined) => void>("mark-in-navigator");

/** The work of a click on a row that can be opened. */
export const onNavigatorFolderClickInjectionToken = getServiceInjectionToken<
  Promise<(node: NavigatorNode) => void>
>("on-navigator-folder-click");

/** The tree that shows, with the entity that the user has drilled into as its root. */
export const subTreeInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<Composite<Entity>>>>("navigator-sub-tree");

/** Tells of a node whether the user has drilled into it. There is no answer until the tree is there. */
export const isSubTreeRootInjectionToken =
  getServiceInjectionToken<IComputedValue<((node: NavigatorNode) => boolean) | undefined>>(
    "is-sub-tree-root",
  );

// Drilling down: the navigator shows one folder alone

/** The uids from the root of the catalog to the entity that the user has drilled into. */
export const baseEntityPathInjectionToken =
  getServiceInjectionToken<Promise<IComputedValue<readonly string[]>>>("base-entity-path");

export const drillDownInNavigatorInjectionToken =
  getServiceInjectionToken<Promise<(uid: string) => Promise<void>>>("drill-down-in-navigator");

/** The root while the user has not drilled in. */
export const drilledInEntityUidInjectionToken =
  getServiceInjectionToken<IComputedValue<string>>("drilled-in-entity-uid");

/** The entities on the way to where the user has drilled, that one last. */
export const drilledInEntitiesInjectionToken =
  getServiceInjectionToken<IComputedValue<readonly Entity[]>>("drilled-in-entities");

export const isDrilledInInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("is-drilled-in");

export const isNotDrilledInInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("is-not-drilled-in");

// What others put into the navigator

type NavigatorToolbarIcon = {
  readonly id: string;
  readonly Component: ComponentType;
  readonly orderNumber?: number;
  readonly isVisible?: MaybeReactive<boolean>;
};

export const navigatorToolbarIconsInjectionToken = getInjectionToken2<() => NavigatorToolbarIcon>({
  id: "navigator-toolbar-icon",
  cardinality: "zero-or-many",
})();

/** Draws the rows of a kind of entities: `navigatorNodeComponentInjectionToken.for("AWSProfile")`. */
export const navigatorNodeComponentInjectionToken = getInjectionToken<
  ComponentType<NavigatorNodeProps>
>({ id: "navigator-node-component" });

/** The text of a row's tooltip, by the kind of its entity. */
export const navigatorNodeTooltipInjectionToken = getInjectionToken<(entity: Entity) => string>({
  id: "navigator-node-tooltip",
});

export type NavigatorIconRegistration = EntityKind & {
  /** May show nothing. */
  readonly Icon: ComponentType<{ readonly entity: Entity }>;
};

/** Before the name. The first that matches is shown. */
export const navigatorLeftIconRegistrationInjectionToken =
  getInjectionToken<NavigatorIconRegistration>({ id: "navigator-left-icon-registration" });

/** At the end of the row. */
export const navigatorRightIconRegistrationInjectionToken =
  getInjectionToken<NavigatorIconRegistration>({ id: "navigator-right-icon-registration" });

/** At the end of the row while the pointer or the focus is on it. */
export const navigatorRightIconWhenExaminingRegistrationInjectionToken =
  getInjectionToken<NavigatorIconRegistration>({
    id: "navigator-right-icon-when-examining-registration",
  });
