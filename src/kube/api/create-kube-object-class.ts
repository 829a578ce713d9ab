import { KubeObject, type KubeObjectConstructor } from "./kube-object.ts";

/** Where the objects of a kind are, for kinds that have no class of their own. */
export type KubeResourceDefinition = {
  readonly kind: string;
  readonly apiBase: string;
  readonly namespaced: boolean;
};

export const createKubeObjectClass = (
  definition: KubeResourceDefinition,
): KubeObjectConstructor & KubeResourceDefinition =>
  class extends KubeObject {
    static readonly kind = definition.kind;
    static readonly apiBase = definition.apiBase;
    static readonly namespaced = definition.namespaced;
  };
