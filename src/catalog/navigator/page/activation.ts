/*
 * Decides what opening an entity does. The current cluster moves first, whatever follows. Then the
 * uid is looked up among the item nodes: without a node, a folder unfolds and the rest goes to the
 * entity click handler, while an item runs the activations registered for its kind.
 */
import { onEntityClickInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorItemActivationInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { moveToClusterOfInjectable } from "./current-cluster.ts";
import { unfoldInjectable } from "./folder-clicks.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";

/** Opens a folder in the navigator, and what a page or an item stands for elsewhere. */
export const activateInNavigatorInjectable = make("activate-in-navigator", (di) => {
  const { nodeOf } = di.inject(navigatorItemSourcesInjectable);
  const moveToClusterOf = di.inject(moveToClusterOfInjectable);
  const unfold = di.inject(unfoldInjectable);
  const onEntityClick = di.inject(onEntityClickInjectionToken);

  return (entity: Entity): unknown => {
    moveToClusterOf(entity);
    const node = nodeOf(entity.metadata.uid);

    if (!node) {
      return entity.subKind === "folder" ? unfold(entity) : onEntityClick(entity);
    }

    const { kind, scopeIds } = node.declaration;

    // The ids run from the outermost parent down to the item itself. The returned promise rejects
    // as soon as one activation does.
    return Promise.all(
      di
        .injectMany(navigatorItemActivationInjectionToken.for(kind).for(scopeIds))
        .map((activate) => activate(...node.place.ids)),
    );
  };
});
