import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

type GrantedFrom = { readonly group: string; readonly kind: string; readonly namespace: string };
type GrantedTo = { readonly group: string; readonly kind: string; readonly name?: string };

type ReferenceGrantSpec = {
  readonly from: readonly GrantedFrom[];
  readonly to: readonly GrantedTo[];
};

const formatList = (entries: readonly string[]) => entries.join(", ") || "<none>";

/** Lets objects of other namespaces name those of its own. */
export class ReferenceGrant extends KubeObject<ReferenceGrantSpec> {
  static readonly kind = "ReferenceGrant";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/gateway.networking.k8s.io/v1/referencegrants";

  getFrom(): readonly GrantedFrom[] {
    return this.spec.from ?? [];
  }

  getTo(): readonly GrantedTo[] {
    return this.spec.to ?? [];
  }

  getFromSummary(): string {
    return formatList(this.getFrom().map(({ kind, namespace }) => `${kind} from ${namespace}`));
  }

  /**
   * An entry without a name grants all objects of its kind, so the kind stands alone: "Secret/ca,
   * Service".
   */
  getToSummary(): string {
    return formatList(this.getTo().map(({ kind, name }) => (name ? `${kind}/${name}` : kind)));
  }
}

export const referenceGrantsKindBunch = declareNamespacedKind(ReferenceGrant, {
  api: { checkPreferredVersion: true },
});
