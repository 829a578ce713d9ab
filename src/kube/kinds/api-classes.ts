/*
 * Gives the kinds imported here an API class that can be created with `new`, without the
 * container. The classes are made by getApiClass from the object class alone, so a class has the
 * methods of KubeApi and no verbs of its own. Options that a caller passes are spread after the
 * object class and therefore win over it.
 */
import { getApiClass } from "./api-class.ts";
import { Application } from "./application/application.ts";
import { ClusterRole } from "./cluster-role/cluster-role.ts";
import { ClusterRoleBinding } from "./cluster-role-binding/cluster-role-binding.ts";
import { ComponentStatus } from "./component-status/component-status.ts";
import { ConfigMap } from "./config-map/config-map.ts";
import { CustomResourceDefinition } from "./custom-resource-definition/custom-resource-definition.ts";
import { EndpointSlice } from "./endpoint-slice/endpoint-slice.ts";
import { Endpoints } from "./endpoints/endpoints.ts";
import { KubeEvent } from "./event/event.ts";
import { HorizontalPodAutoscaler } from "./horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { Ingress } from "./ingress/ingress.ts";
import { Job } from "./job/job.ts";
import { Lease } from "./lease/lease.ts";
import { LimitRange } from "./limit-range/limit-range.ts";
import { MutatingWebhookConfiguration } from "./mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { Namespace } from "./namespace/namespace.ts";
import { NetworkPolicy } from "./network-policy/network-policy.ts";
import { PersistentVolume } from "./persistent-volume/persistent-volume.ts";
import { PersistentVolumeClaim } from "./persistent-volume-claim/persistent-volume-claim.ts";
import { PodDisruptionBudget } from "./pod-disruption-budget/pod-disruption-budget.ts";
import { PodMetrics } from "./pod-metrics/pod-metrics.ts";
import { PodSecurityPolicy } from "./pod-security-policy/pod-security-policy.ts";
import { PriorityClass } from "./priority-class/priority-class.ts";
import { ResourceQuota } from "./resource-quota/resource-quota.ts";
import { Role } from "./role/role.ts";
import { RoleBinding } from "./role-binding/role-binding.ts";
import { RuntimeClass } from "./runtime-class/runtime-class.ts";
import { Secret } from "./secret/secret.ts";
import { SelfSubjectAccessReview } from "./self-subject-access-review/self-subject-access-review.ts";
import { Service } from "./service/service.ts";
import { ServiceAccount } from "./service-account/service-account.ts";
import { StorageClass } from "./storage-class/storage-class.ts";
import { ValidatingWebhookConfiguration } from "./validating-webhook-configuration/validating-webhook-configuration.ts";
import { VerticalPodAutoscaler } from "./vertical-pod-autoscaler/vertical-pod-autoscaler.ts";

// The API of a kind as a class, as extensions of older versions make one: `new ConfigMapApi(dependencies)`. Everybody
// else injects it.

export class ApplicationApi extends getApiClass(Application) {}
/**
 * The empty body is enough: without a constructor of its own, the class inherits the one from
 * getApiClass, which takes the dependencies and, if wanted, options.
 */
export class ClusterRoleApi extends getApiClass(ClusterRole) {}
export class ClusterRoleBindingApi extends getApiClass(ClusterRoleBinding) {}
/**
 * Kubernetes has deprecated this kind and lets it only be read, though the class inherits the same
 * methods as the others.
 */
export class ComponentStatusApi extends getApiClass(ComponentStatus) {}
/**
 * Here `new ConfigMapApi(dependencies)` ends up calling KubeApi with the options {
 * objectConstructor: ConfigMap }.
 */
export class ConfigMapApi extends getApiClass(ConfigMap) {}
export class CustomResourceDefinitionApi extends getApiClass(CustomResourceDefinition) {}
export class EndpointSliceApi extends getApiClass(EndpointSlice) {}
/**
 * Endpoints and EndpointSlice are separate kinds in separate API groups, so one class can't stand
 * in for the other.
 */
export class EndpointsApi extends getApiClass(Endpoints) {}
export class HorizontalPodAutoscalerApi extends getApiClass(HorizontalPodAutoscaler) {}
export class IngressApi extends getApiClass(Ingress) {}
export class JobApi extends getApiClass(Job) {}
/**
 * Named after its object class, KubeEvent, since a plain Event would hide the global of that name.
 */
export class KubeEventApi extends getApiClass(KubeEvent) {}
export class LeaseApi extends getApiClass(Lease) {}
export class LimitRangeApi extends getApiClass(LimitRange) {}
export class MutatingWebhookConfigurationApi extends getApiClass(MutatingWebhookConfiguration) {}
export class NamespaceApi extends getApiClass(Namespace) {}
export class NetworkPolicyApi extends getApiClass(NetworkPolicy) {}
export class PersistentVolumeApi extends getApiClass(PersistentVolume) {}
export class PersistentVolumeClaimApi extends getApiClass(PersistentVolumeClaim) {}
export class PodDisruptionBudgetApi extends getApiClass(PodDisruptionBudget) {}
/**
 * Pod metrics come from an add-on such as metrics-server, so expect requests to fail on clusters
 * that run none.
 */
export class PodMetricsApi extends getApiClass(PodMetrics) {}
/**
 * Newer clusters have dropped this kind, so a request can fail there even though the class can
 * still be created.
 */
export class PodSecurityPolicyApi extends getApiClass(PodSecurityPolicy) {}
export class PriorityClassApi extends getApiClass(PriorityClass) {}
export class ResourceQuotaApi extends getApiClass(ResourceQuota) {}
export class RoleApi extends getApiClass(Role) {}
export class RoleBindingApi extends getApiClass(RoleBinding) {}
export class RuntimeClassApi extends getApiClass(RuntimeClass) {}
export class SecretApi extends getApiClass(Secret) {}
/**
 * Kubernetes lets such a review only be created: the answer comes back in its status, and there is
 * nothing to list or watch.
 */
export class SelfSubjectAccessReviewApi extends getApiClass(SelfSubjectAccessReview) {}
export class ServiceApi extends getApiClass(Service) {}
export class ServiceAccountApi extends getApiClass(ServiceAccount) {}
export class StorageClassApi extends getApiClass(StorageClass) {}
/**
 * Covers webhook configurations only. The admission policies, which do a similar job, have no
 * class in this list.
 */
export class ValidatingWebhookConfigurationApi extends getApiClass(
  ValidatingWebhookConfiguration,
) {}
/**
 * This kind is a custom resource, so it exists only on clusters where its definition is installed.
 */
export class VerticalPodAutoscalerApi extends getApiClass(VerticalPodAutoscaler) {}
