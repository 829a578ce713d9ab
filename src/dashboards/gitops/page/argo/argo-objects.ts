/*
 * Follows the three kinds of Argo objects of a cluster as one collection, so that its users can
 * treat applications, application sets and rollouts alike.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  type Application,
  type ApplicationSet,
  applicationSetsKindBunch,
  applicationsKindBunch,
} from "#kube/kinds/argo/argo-cd.ts";
import { type Rollout, rolloutsKindBunch } from "#kube/kinds/argo/rollout.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { followKinds } from "../followed-kinds.ts";

export type ArgoObject = Application | ApplicationSet | Rollout;

/**
 * The cast is needed because each bunch is typed for its own kind, while `followKinds` gets one
 * list for the union.
 */
const kinds = [
  applicationsKindBunch,
  applicationSetsKindBunch,
  rolloutsKindBunch,
] as unknown as readonly DeclaredKind<ArgoObject>[];

/** The objects that Argo CD and Argo Rollouts look after in a cluster. */
export const argoObjectsInjectable = getInjectable({
  id: "argo-objects",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The cluster id is the key, so those who inject this for the same cluster share one instance.
  instantiate: (di, clusterId: string) => followKinds(di, clusterId, kinds),
});
