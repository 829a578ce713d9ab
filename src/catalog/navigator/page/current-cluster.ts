/*
 * Makes the cluster around a chosen entity the current one. The drilled path is joined with the
 * path found in the tree, and the innermost cluster context on it wins. Without one, the current
 * cluster stays as it is.
 */
import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isKubernetesClusterContext } from "#kube/clusters/entities/contracts.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import { currentClusterIdInjectionToken } from "#workspace/main-view/contracts.ts";
import { drilledPathInjectable } from "./state.ts";
import { findPathInTreeInjectable } from "./tree.ts";

/** Whoever chooses a cluster in the navigator, or something in it, is there from then on. */
export const moveToClusterOfInjectable = make("move-to-cluster-of-navigator-entity", (di) => {
  const findPath = di.inject(findPathInTreeInjectable);
  const drilledPath = di.inject(drilledPathInjectable);
  const currentClusterId = di.inject(currentClusterIdInjectionToken);

  return ({ metadata }: Entity): void => {
    // An entity that is not found in the tree still gets the cluster the user has drilled into.
    const path = [...drilledPath.get(), ...(findPath(metadata.uid) ?? [])];
    const cluster = path.findLast(isKubernetesClusterContext);

    if (cluster) {
      runInAction(() => currentClusterId.set(cluster.metadata.id));
    }
  };
});
