/*
 * Adds "Sign in again" and the removal to the menus of Torvik clusters, and declares the navigator
 * item for their root. Cluster entities of other origins have the same kind, so both menu items
 * rely on one test: whether the entity's spec carries an engine's URL.
 */
import { getEntityMenuItemInjectableBunch } from "#catalog/navigator/page/rows/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import { getLegacyNavigatorItemKindInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { getRemoveMenuItemInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { torvikCloud, torvikNavigatorItemKind, torvikRootKind } from "../contracts.ts";
import { openSignInToTorvikClusterModalInjectable } from "./modals.tsx";

type OfEntity = { readonly entity: Entity };

/** The engine of a cluster, and who has signed in to it. Nothing for clusters from elsewhere. */
const findEngine = (entity: Entity) => {
  // Entities that are not cluster contexts get no spec here, and so no engine.
  const spec = isKubernetesClusterContext(entity) ? entity.spec : undefined;

  // The URL alone decides. A missing username becomes an empty string, which leaves the user to
  // type it when signing in.
  return typeof spec?.torvikAuthUrl === "string"
    ? { url: spec.torvikAuthUrl, username: String(spec.torvikUsername ?? "") }
    : undefined;
};

export const signInAgainMenuItem = getEntityMenuItemInjectableBunch({
  id: "sign-in-to-torvik-cluster-menu-item",
  appliesTo: clusterEntityKind,
  orderNumber: navigatorItemDropDownMenuOrderNumbers.item,
  // The item is declared for the kind of all clusters, so it has to draw nothing itself where no
  // engine is found. The hook stays above that choice because React needs hooks to run in the same
  // order in each render.
  Component: ({ entity }: OfEntity) => {
    const openModal = useInject(openSignInToTorvikClusterModalInjectable);
    const engine = findEngine(entity);

    return engine ? (
      <DropDownMenuAction
        $onClick={() => openModal(entity.metadata.id, engine.url, engine.username)}
      >
        Sign in again
      </DropDownMenuAction>
    ) : null;
  },
});

export const removeMenuItem = getRemoveMenuItemInjectableBunch({
  cloud: torvikCloud,
  kind: clusterEntityKind.kind,
  // Uses the same test as signing in, so a cluster offers both items or neither.
  canRemove: (entity) => findEngine(entity) !== undefined,
});

const packageName = "@k8sostrel/torvik-contracts";

/**
 * Bound to the root's kind, which must stay the one that the main process gives to its Torvik
 * root.
 */
export const torvikNavigatorItemKindBunch = getLegacyNavigatorItemKindInjectableBunch({
  kind: torvikNavigatorItemKind,
  description: "The folder of the clusters that the user has in Torvik engines.",
  exportedAs: { packageName, exportName: "torvikNavigatorItemKind" },
  entityKinds: [torvikRootKind],
  toIds: () => [],
});
