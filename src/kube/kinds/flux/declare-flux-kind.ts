import type { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind, type KindClass } from "../declare-kind.ts";
import { followedClosely } from "../followed-closely.ts";

/** Clusters may have a Flux that serves its kinds in earlier versions only. */
export const declareFluxKind = <SomeObject extends KubeObject>(kindClass: KindClass<SomeObject>) =>
  declareNamespacedKind(kindClass, {
    api: { checkPreferredVersion: true },
    store: followedClosely,
  });
