import { KubeObject, type KubeObjectConstructor } from "./kube-object.ts";

/** Where the objects of a kind are, for kinds that have no class of their own. */
export type KubeResourceDefinition = {
  readonly kind: string;
  readonly apiBase: string;
  readonly namespaced: boolean;
};

export const createKubeObjectClass = (
  definition: KubeResourceDefinition,
  /** That of the kind, where only the version is another one. */
  Base: KubeObjectConstructor = KubeObject,
): KubeObjectConstructor & KubeResourceDefinition =>
  class extends Base {
    static override readonly kind = definition.kind;
    static override readonly apiBase = definition.apiBase;
    static override readonly namespaced = definition.namespaced;
  };
