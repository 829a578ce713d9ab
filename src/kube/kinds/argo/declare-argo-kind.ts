import type { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind, type KindClass } from "../declare-kind.ts";
import { followedClosely } from "../followed-closely.ts";

export const declareArgoKind = <SomeObject extends KubeObject>(kindClass: KindClass<SomeObject>) =>
  declareNamespacedKind(kindClass, { store: followedClosely });
