/*
 * Declares what the code shares for working with Kubernetes objects of any kind: types and
 * constants for kinds and API versions, the plain shape of an object, and tokens to read and patch
 * objects. A caller names a kind, an API version and a cluster, subscribes to what a reading token
 * gives, and patches with a reference that carries the object's uid.
 */
import {
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import type { Subscribable } from "#core/subscribables/contracts.ts";
import type { AnyRecord, KubeObjectMetadata, ResourceDescriptor } from "#kube/api/kube-object.ts";

// The kinds and API versions of Kubernetes by name, and what can be done with objects of any kind

/** "Pod" */
export type KubeResourceKind = TypedSpecifier<"kube-resource-kind", string>;

/**
 * Takes any string, so the kind of a custom resource can be named as well as those below. The tag
 * in the type tells kinds from API versions, which are strings, too.
 */
export const getKubeResourceKind = (kind: string): KubeResourceKind =>
  getTypedSpecifier<"kube-resource-kind">()(kind);

/** "apps/v1", or "v1" for the core group */
export type KubernetesApiVersion = TypedSpecifier<"kubernetes-api-version", string>;

/**
 * Expects group and version together, as in an object's `apiVersion`: `batch/v1`, since `v1` alone
 * means the core group.
 */
export const getKubernetesApiVersion = (apiVersion: string): KubernetesApiVersion =>
  getTypedSpecifier<"kubernetes-api-version">()(apiVersion);

/**
 * The constants hold each `kind` as manifests spell it, in the singular and with its capitals,
 * because Kubernetes compares kinds by case. The plural in paths, such as `clusterroles`, is
 * another name and doesn't fit here.
 */
export const clusterRoleKind = getKubeResourceKind("ClusterRole");
export const clusterRoleBindingKind = getKubeResourceKind("ClusterRoleBinding");
export const configMapKind = getKubeResourceKind("ConfigMap");
export const cronJobKind = getKubeResourceKind("CronJob");
/**
 * Each object of this kind adds a kind to its cluster, which `getKubeResourceKind` can then name.
 */
export const customResourceDefinitionKind = getKubeResourceKind("CustomResourceDefinition");
export const daemonSetKind = getKubeResourceKind("DaemonSet");
export const deploymentKind = getKubeResourceKind("Deployment");
/**
 * The kind is itself a plural: one `Endpoints` object holds the addresses behind one service.
 */
export const endpointsKind = getKubeResourceKind("Endpoints");
export const endpointSliceKind = getKubeResourceKind("EndpointSlice");
export const horizontalPodAutoscalerKind = getKubeResourceKind("HorizontalPodAutoscaler");
export const ingressKind = getKubeResourceKind("Ingress");
export const ingressClassKind = getKubeResourceKind("IngressClass");
export const jobKind = getKubeResourceKind("Job");
export const leaseKind = getKubeResourceKind("Lease");
export const limitRangeKind = getKubeResourceKind("LimitRange");
export const mutatingWebhookConfigurationKind = getKubeResourceKind("MutatingWebhookConfiguration");
export const namespaceKind = getKubeResourceKind("Namespace");
export const networkPolicyKind = getKubeResourceKind("NetworkPolicy");
export const nodeKind = getKubeResourceKind("Node");
export const persistentVolumeKind = getKubeResourceKind("PersistentVolume");
/**
 * Claims live in a namespace while the volumes they bind to don't, so a reference to a claim needs
 * its namespace.
 */
export const persistentVolumeClaimKind = getKubeResourceKind("PersistentVolumeClaim");
export const podKind = getKubeResourceKind("Pod");
export const podDisruptionBudgetKind = getKubeResourceKind("PodDisruptionBudget");
export const priorityClassKind = getKubeResourceKind("PriorityClass");
export const replicaSetKind = getKubeResourceKind("ReplicaSet");
export const replicationControllerKind = getKubeResourceKind("ReplicationController");
export const resourceQuotaKind = getKubeResourceKind("ResourceQuota");
export const roleKind = getKubeResourceKind("Role");
export const roleBindingKind = getKubeResourceKind("RoleBinding");
export const runtimeClassKind = getKubeResourceKind("RuntimeClass");
export const secretKind = getKubeResourceKind("Secret");
export const serviceKind = getKubeResourceKind("Service");
export const serviceAccountKind = getKubeResourceKind("ServiceAccount");
export const statefulSetKind = getKubeResourceKind("StatefulSet");
export const storageClassKind = getKubeResourceKind("StorageClass");
export const validatingWebhookConfigurationKind = getKubeResourceKind(
  "ValidatingWebhookConfiguration",
);

/**
 * The core group has no name, so its version stands without a slash. The server has it under
 * `/api/v1`, and named groups under paths such as `/apis/apps/v1`.
 */
export const coreV1 = getKubernetesApiVersion("v1");
export const admissionregistrationV1 = getKubernetesApiVersion("admissionregistration.k8s.io/v1");
/**
 * Clusters often don't serve alpha and beta versions, so code that uses one has to expect that the
 * kind is not there. `kubeResourceKindIsServedInjectionToken` is the way to ask.
 */
export const admissionregistrationV1alpha1 = getKubernetesApiVersion(
  "admissionregistration.k8s.io/v1alpha1",
);
export const admissionregistrationV1beta1 = getKubernetesApiVersion(
  "admissionregistration.k8s.io/v1beta1",
);
export const apiextensionsV1 = getKubernetesApiVersion("apiextensions.k8s.io/v1");
export const apiregistrationV1 = getKubernetesApiVersion("apiregistration.k8s.io/v1");
export const appsV1 = getKubernetesApiVersion("apps/v1");
export const authenticationV1 = getKubernetesApiVersion("authentication.k8s.io/v1");
export const authorizationV1 = getKubernetesApiVersion("authorization.k8s.io/v1");
export const autoscalingV1 = getKubernetesApiVersion("autoscaling/v1");
/**
 * Both versions show the same autoscalers with different specs: this one lists `metrics`, where
 * `autoscaling/v1` has a single CPU target. Code has to ask for the version whose fields it reads.
 */
export const autoscalingV2 = getKubernetesApiVersion("autoscaling/v2");
export const batchV1 = getKubernetesApiVersion("batch/v1");
export const certificatesV1 = getKubernetesApiVersion("certificates.k8s.io/v1");
export const certificatesV1alpha1 = getKubernetesApiVersion("certificates.k8s.io/v1alpha1");
export const certificatesV1beta1 = getKubernetesApiVersion("certificates.k8s.io/v1beta1");
export const coordinationV1 = getKubernetesApiVersion("coordination.k8s.io/v1");
export const coordinationV1alpha2 = getKubernetesApiVersion("coordination.k8s.io/v1alpha2");
export const coordinationV1beta1 = getKubernetesApiVersion("coordination.k8s.io/v1beta1");
export const discoveryV1 = getKubernetesApiVersion("discovery.k8s.io/v1");
/**
 * The core group serves events, too, but with other field names, such as `involvedObject` for what
 * is `regarding` here.
 */
export const eventsV1 = getKubernetesApiVersion("events.k8s.io/v1");
export const flowcontrolApiserverV1 = getKubernetesApiVersion("flowcontrol.apiserver.k8s.io/v1");
export const internalApiserverV1alpha1 = getKubernetesApiVersion(
  "internal.apiserver.k8s.io/v1alpha1",
);
export const networkingV1 = getKubernetesApiVersion("networking.k8s.io/v1");
export const networkingV1beta1 = getKubernetesApiVersion("networking.k8s.io/v1beta1");
export const nodeV1 = getKubernetesApiVersion("node.k8s.io/v1");
export const policyV1 = getKubernetesApiVersion("policy/v1");
export const rbacAuthorizationV1 = getKubernetesApiVersion("rbac.authorization.k8s.io/v1");
export const resourceV1 = getKubernetesApiVersion("resource.k8s.io/v1");
export const resourceV1alpha3 = getKubernetesApiVersion("resource.k8s.io/v1alpha3");
export const resourceV1beta1 = getKubernetesApiVersion("resource.k8s.io/v1beta1");
export const resourceV1beta2 = getKubernetesApiVersion("resource.k8s.io/v1beta2");
export const schedulingV1 = getKubernetesApiVersion("scheduling.k8s.io/v1");
export const schedulingV1alpha2 = getKubernetesApiVersion("scheduling.k8s.io/v1alpha2");
export const storageV1 = getKubernetesApiVersion("storage.k8s.io/v1");
export const storageV1beta1 = getKubernetesApiVersion("storage.k8s.io/v1beta1");
export const storagemigrationV1beta1 = getKubernetesApiVersion("storagemigration.k8s.io/v1beta1");

/** An object as the server has it. */
export type KubeResource = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly metadata: KubeObjectMetadata;
  /**
   * Missing for kinds that keep their content elsewhere, as config maps do in `data`.
   */
  readonly spec?: AnyRecord;
  readonly status?: AnyRecord;
};

/**
 * Gives the objects of any kind that a cluster serves, kept current while somebody subscribes to them. They
 * are those of all namespaces unless one is given:
 *
 *     const certificates = getResources(certificateKind, certManagerV1, clusterId).subscribe();
 */
export const kubeResourcesInjectionToken =
  getServiceInjectionToken<
    (
      kind: KubeResourceKind,
      apiVersion: KubernetesApiVersion,
      clusterId: string,
      namespace?: string,
    ) => Subscribable<readonly KubeResource[]>
  >("kube-resources");

/** Gives one object, or nothing while there is none of that name. */
export const kubeResourceInjectionToken =
  getServiceInjectionToken<
    (
      kind: KubeResourceKind,
      apiVersion: KubernetesApiVersion,
      clusterId: string,
      reference: ResourceDescriptor,
    ) => Subscribable<KubeResource | undefined>
  >("kube-resource");

/**
 * Answers for one exact version, so a kind may be served and still give false for another of its
 * versions. The answer can change while somebody subscribes, for instance when a custom resource
 * definition is installed.
 */
export const kubeResourceKindIsServedInjectionToken = getServiceInjectionToken<
  (
    kind: KubeResourceKind,
    apiVersion: KubernetesApiVersion,
    clusterId: string,
  ) => Subscribable<boolean>
>("kube-resource-kind-is-served");

/**
 * The type decides the form of `value`: merge and strategic patches are partial objects laid over
 * the current one, a JSON patch is a list of operations applied in order. A merge patch replaces
 * lists whole and removes a field that is null. A strategic patch can merge lists by key, but API
 * servers refuse it for custom resources.
 */
export type KubeResourcePatch =
  | { readonly type: "merge" | "strategic"; readonly value: AnyRecord }
  /** Operations, as `{ op: "replace", path: "/spec/replicas", value: 3 }`. */
  | { readonly type: "json"; readonly value: readonly object[] };

/**
 * Without `subresource` the patch goes to the object itself, and for kinds with a status
 * subresource the server then ignores changes to `status`.
 */
type PatchOptions = {
  readonly subresource?: "status" | "scale";
  /** Refuses the patch if the object has changed since. */
  readonly resourceVersion?: string;
};

/** Changes an object, unless another one has taken its name. Gives what the server made of it. */
export const patchKubeResourceInjectionToken =
  getServiceInjectionToken<
    (
      kind: KubeResourceKind,
      apiVersion: KubernetesApiVersion,
      clusterId: string,
      reference: ResourceDescriptor & { readonly uid: string },
      patch: KubeResourcePatch,
      options?: PatchOptions,
    ) => Promise<KubeResource>
  >("patch-kube-resource");
