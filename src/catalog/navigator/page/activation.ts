import { runInAction } from "mobx";
import { onEntityClickInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorItemActivationInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { currentClusterIdInjectionToken } from "#workspace/main-view/contracts.ts";
import { unfoldInjectable } from "./folder-clicks.ts";
import { navigatorItemSourcesInjectable } from "./item-sources.ts";
import { drilledPathInjectable } from "./state.ts";
import { findPathInTreeInjectable } from "./tree.ts";

/** Opens a folder in the navigator, and what a page or an item stands for elsewhere. */
export const activateInNavigatorInjectable = make("activate-in-navigator", (di) => {
  const { nodeOf } = di.inject(navigatorItemSourcesInjectable);
  const findPath = di.inject(findPathInTreeInjectable);
  const drilledPath = di.inject(drilledPathInjectable);
  const currentClusterId = di.inject(currentClusterIdInjectionToken);
  const unfold = di.inject(unfoldInjectable);
  const onEntityClick = di.inject(onEntityClickInjectionToken);

  const moveToClusterOf = ({ metadata }: Entity) => {
    const path = [...drilledPath.get(), ...(findPath(metadata.uid) ?? [])];
    const cluster = path.findLast(isKubernetesClusterContext);

    if (cluster) {
      runInAction(() => currentClusterId.set(cluster.metadata.id));
    }
  };

  return (entity: Entity): unknown => {
    moveToClusterOf(entity);
    const node = nodeOf(entity.metadata.uid);

    if (!node) {
      return entity.subKind === "folder" ? unfold(entity) : onEntityClick(entity);
    }

    const { kind, scopeIds } = node.declaration;

    return Promise.all(
      di
        .injectMany(navigatorItemActivationInjectionToken.for(kind).for(scopeIds))
        .map((activate) => activate(...node.place.ids)),
    );
  };
});
