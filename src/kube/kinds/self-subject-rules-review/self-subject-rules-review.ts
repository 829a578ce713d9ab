/*
 * Asks the API server which rules apply to the current user in a namespace. The API class turns a
 * namespace into the spec of a new review, and the answer comes back in the status, from which the
 * class reads its two lists of rules.
 */
import type {
  NonResourceRule,
  ResourceRule,
  SelfSubjectRulesReviewSpec,
  SubjectRulesReviewStatus,
} from "kubernetes-types/authorization/v1.d.ts";
import { KubeObject, type ResourceDescriptor } from "#kube/api/kube-object.ts";
import { getApiClass } from "../api-class.ts";
import { declareApi } from "../declare-kind.ts";

export class SelfSubjectRulesReview extends KubeObject<
  SelfSubjectRulesReviewSpec,
  SubjectRulesReviewStatus
> {
  static readonly kind = "SelfSubjectRulesReview";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/authorization.k8s.io/v1/selfsubjectrulesreviews";

  /**
   * Empty when there is no status, which looks the same as an answer that grants nothing.
   */
  getResourceRules(): readonly ResourceRule[] {
    return this.status?.resourceRules ?? [];
  }

  getNonResourceRules(): readonly NonResourceRule[] {
    return this.status?.nonResourceRules ?? [];
  }
}

export class SelfSubjectRulesReviewApi extends getApiClass(SelfSubjectRulesReview) {
  /** What the user may do in a namespace. */
  override create({ namespace = "default" }: Partial<ResourceDescriptor>) {
    // The review itself is of the cluster, so the namespace it asks about goes into the spec and
    // not into the descriptor. `create({})` asks about "default".
    return super.create({ name: "" }, { spec: { namespace } });
  }
}

export const selfSubjectRulesReviews = declareApi(SelfSubjectRulesReview, {
  ApiClass: SelfSubjectRulesReviewApi,
});
export const selfSubjectRulesReviewApiInjectionToken = selfSubjectRulesReviews.apiInjectionToken;
