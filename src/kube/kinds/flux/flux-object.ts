import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";

/** Names another object of Flux. Without a namespace it is that of who names it. */
export type FluxReference = {
  readonly kind: string;
  readonly name: string;
  readonly namespace?: string;
  readonly apiVersion?: string;
};

export type SecretReference = { readonly name?: string };

/** An object that a controller of Flux brings about, again and again. */
export class FluxObject<
  Spec extends object = object,
  Status extends object = object,
> extends KubeObjectWithHandedOutMethods<
  Spec & { readonly suspend: boolean },
  Status & { readonly conditions: readonly Condition[] }
> {
  static readonly namespaced = true;

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }

  getReadyCondition(): Condition | undefined {
    return this.getConditions().find(({ type }) => type === "Ready");
  }

  isReady(): boolean {
    return this.getReadyCondition()?.status === "True";
  }

  getReadyMessage(): string | undefined {
    return this.getReadyCondition()?.message;
  }

  isSuspended(): boolean {
    return this.spec.suspend === true;
  }
}
