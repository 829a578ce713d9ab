/*
 * Describes mutating webhook configurations, which belong to the cluster and not to a namespace,
 * and declares the tokens for their API and store.
 */
import type { MutatingWebhook } from "kubernetes-types/admissionregistration/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class MutatingWebhookConfiguration extends KubeObject {
  static readonly kind = "MutatingWebhookConfiguration";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/admissionregistration.k8s.io/v1/mutatingwebhookconfigurations";
  /**
   * Kubernetes puts the webhooks at the top level, not in a spec. Only declared here, so that no
   * field initializer can overwrite what the base constructor sets.
   */
  declare readonly webhooks?: readonly MutatingWebhook[];

  getWebhooks(): readonly MutatingWebhook[] {
    return this.webhooks ?? [];
  }
}

export const mutatingWebhookConfigurationKindBunch = declareClusterKind(
  MutatingWebhookConfiguration,
);
export const mutatingWebhookConfigurationApiInjectionToken =
  mutatingWebhookConfigurationKindBunch.apiInjectionToken;
export const mutatingWebhookConfigurationStoreInjectionToken =
  mutatingWebhookConfigurationKindBunch.storeInjectionToken;
