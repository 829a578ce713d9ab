/*
 * Defines the ValidatingWebhookConfiguration kind, which belongs to the cluster and so is declared
 * without namespaces. Its webhooks lie at the top level of the object, not in a spec.
 */
import type { ValidatingWebhook } from "kubernetes-types/admissionregistration/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class ValidatingWebhookConfiguration extends KubeObject {
  static readonly kind = "ValidatingWebhookConfiguration";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/admissionregistration.k8s.io/v1/validatingwebhookconfigurations";
  declare readonly webhooks?: readonly ValidatingWebhook[];

  /**
   * A configuration may have no webhooks, and then this gives an empty list. Each entry has its
   * own rules and client settings.
   */
  getWebhooks(): readonly ValidatingWebhook[] {
    return this.webhooks ?? [];
  }
}

export const validatingWebhookConfigurationKindBunch = declareClusterKind(
  ValidatingWebhookConfiguration,
);
export const validatingWebhookConfigurationApiInjectionToken =
  validatingWebhookConfigurationKindBunch.apiInjectionToken;
export const validatingWebhookConfigurationStoreInjectionToken =
  validatingWebhookConfigurationKindBunch.storeInjectionToken;
