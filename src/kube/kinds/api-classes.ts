import { KubeApi, type KubeApiDependencies, type KubeApiOptions } from "#kube/api/kube-api.ts";
import type {
  KubeObject,
  KubeObjectConstructor,
  ResourceDescriptor,
} from "#kube/api/kube-object.ts";
import { Application } from "./application/application.ts";
import { ClusterRole } from "./cluster-role/cluster-role.ts";
import { ClusterRoleBinding } from "./cluster-role-binding/cluster-role-binding.ts";
import { ComponentStatus } from "./component-status/component-status.ts";
import { ConfigMap } from "./config-map/config-map.ts";
import { CronJob } from "./cron-job/cron-job.ts";
import { CustomResourceDefinition } from "./custom-resource-definition/custom-resource-definition.ts";
import { EndpointSlice } from "./endpoint-slice/endpoint-slice.ts";
import { Endpoints } from "./endpoints/endpoints.ts";
import { KubeEvent } from "./event/event.ts";
import { HorizontalPodAutoscaler } from "./horizontal-pod-autoscaler/horizontal-pod-autoscaler.ts";
import { Ingress } from "./ingress/ingress.ts";
import { IngressClass, ingressClassDefaultAnnotationName } from "./ingress-class/ingress-class.ts";
import { Job } from "./job/job.ts";
import { Lease } from "./lease/lease.ts";
import { LimitRange } from "./limit-range/limit-range.ts";
import { MutatingWebhookConfiguration } from "./mutating-webhook-configuration/mutating-webhook-configuration.ts";
import { Namespace } from "./namespace/namespace.ts";
import { NetworkPolicy } from "./network-policy/network-policy.ts";
import { PodDisruptionBudget } from "./pod-disruption-budget/pod-disruption-budget.ts";
import { PodMetrics } from "./pod-metrics/pod-metrics.ts";
import { PodSecurityPolicy } from "./pod-security-policy/pod-security-policy.ts";
import { PriorityClass } from "./priority-class/priority-class.ts";
import { ResourceQuota } from "./resource-quota/resource-quota.ts";
import { Role } from "./role/role.ts";
import { RoleBinding } from "./role-binding/role-binding.ts";
import { RuntimeClass } from "./runtime-class/runtime-class.ts";
import { SelfSubjectAccessReview } from "./self-subject-access-review/self-subject-access-review.ts";
import { SelfSubjectRulesReview } from "./self-subject-rules-review/self-subject-rules-review.ts";
import { Service } from "./service/service.ts";
import { StorageClass } from "./storage-class/storage-class.ts";
import { ValidatingWebhookConfiguration } from "./validating-webhook-configuration/validating-webhook-configuration.ts";
import { VerticalPodAutoscaler } from "./vertical-pod-autoscaler/vertical-pod-autoscaler.ts";

// The API of a kind as a class, as extensions of older versions make one: `new ConfigMapApi(dependencies)`. Everybody
// else injects it.

type Options<SomeObject extends KubeObject> = Partial<KubeApiOptions<SomeObject>>;

const getApiClass = <SomeObject extends KubeObject>(
  objectConstructor: KubeObjectConstructor<SomeObject>,
) =>
  class extends KubeApi<SomeObject> {
    constructor(dependencies: KubeApiDependencies, options: Options<SomeObject> = {}) {
      super(dependencies, { objectConstructor, ...options });
    }
  };

export const ClusterRoleApi = getApiClass(ClusterRole);
export const ClusterRoleBindingApi = getApiClass(ClusterRoleBinding);
export const ComponentStatusApi = getApiClass(ComponentStatus);
export const ConfigMapApi = getApiClass(ConfigMap);
export const CustomResourceDefinitionApi = getApiClass(CustomResourceDefinition);
export const EndpointSliceApi = getApiClass(EndpointSlice);
export const EndpointsApi = getApiClass(Endpoints);
export const HorizontalPodAutoscalerApi = getApiClass(HorizontalPodAutoscaler);
export const IngressApi = getApiClass(Ingress);
export const JobApi = getApiClass(Job);
export const LeaseApi = getApiClass(Lease);
export const LimitRangeApi = getApiClass(LimitRange);
export const MutatingWebhookConfigurationApi = getApiClass(MutatingWebhookConfiguration);
export const NamespaceApi = getApiClass(Namespace);
export const NetworkPolicyApi = getApiClass(NetworkPolicy);
export const PodDisruptionBudgetApi = getApiClass(PodDisruptionBudget);
export const PodMetricsApi = getApiClass(PodMetrics);
export const PodSecurityPolicyApi = getApiClass(PodSecurityPolicy);
export const PriorityClassApi = getApiClass(PriorityClass);
export const ResourceQuotaApi = getApiClass(ResourceQuota);
export const RoleApi = getApiClass(Role);
export const RoleBindingApi = getApiClass(RoleBinding);
export const RuntimeClassApi = getApiClass(RuntimeClass);
export const SelfSubjectAccessReviewApi = getApiClass(SelfSubjectAccessReview);
export const ServiceApi = getApiClass(Service);
export const StorageClassApi = getApiClass(StorageClass);
export const ValidatingWebhookConfigurationApi = getApiClass(ValidatingWebhookConfiguration);
export const VerticalPodAutoscalerApi = getApiClass(VerticalPodAutoscaler);
export const ApplicationApi = getApiClass(Application);
export const KubeEventApi = getApiClass(KubeEvent);

/** Its verbs throw, as all older ones do. */
export class CronJobApi extends getApiClass(CronJob) {
  requestSetSuspend(desc: ResourceDescriptor, suspend: boolean): Promise<CronJob> {
    return this.patch(desc, { spec: { suspend } }, "strategic") as Promise<CronJob>;
  }

  suspend(desc: ResourceDescriptor): Promise<CronJob> {
    return this.requestSetSuspend(desc, true);
  }

  resume(desc: ResourceDescriptor): Promise<CronJob> {
    return this.requestSetSuspend(desc, false);
  }
}

export class IngressClassApi extends getApiClass(IngressClass) {
  constructor(dependencies: KubeApiDependencies) {
    super(dependencies, {
      checkPreferredVersion: true,
      fallbackApiBases: ["/apis/extensions/v1beta1/ingressclasses"],
    });
  }

  setAsDefault(desc: ResourceDescriptor, isDefault = true): Promise<IngressClass> {
    const annotations = { [ingressClassDefaultAnnotationName]: String(isDefault) };

    return this.patch(desc, { metadata: { annotations } }, "strategic") as Promise<IngressClass>;
  }
}

export class SelfSubjectRulesReviewApi extends getApiClass(SelfSubjectRulesReview) {
  /** What the user may do in a namespace. */
  override create({ namespace = "default" }: Partial<ResourceDescriptor>) {
    return super.create({ name: "" }, { spec: { namespace } });
  }
}
