/*
 * Defines the kind by which a user asks the API server whether he may do one thing. The server
 * answers in the status of the created object and keeps nothing to list, which fits a declaration
 * that yields an API token and no store token here.
 */
import type {
  SelfSubjectAccessReviewSpec,
  SubjectAccessReviewStatus,
} from "kubernetes-types/authorization/v1.d.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareApi } from "../declare-kind.ts";

export class SelfSubjectAccessReview extends KubeObject<
  SelfSubjectAccessReviewSpec,
  SubjectAccessReviewStatus
> {
  static readonly kind = "SelfSubjectAccessReview";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/authorization.k8s.io/v1/selfsubjectaccessreviews";
}

export const selfSubjectAccessReviews = declareApi(SelfSubjectAccessReview);
export const selfSubjectAccessReviewApiInjectionToken = selfSubjectAccessReviews.apiInjectionToken;
