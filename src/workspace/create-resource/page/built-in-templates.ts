/*
 * Loads the templates that are served with the application and offers them as one group under the
 * label "ostrel". The list of kinds gives both the labels and the file names, and each file is
 * fetched by its own request. The group is a promise that settles when the last text has arrived,
 * so those who inject it have to wait for it.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import type { TemplateGroup } from "../template-groups.ts";

/** The files are named like the kinds, but for a few. */
const kinds = [
  "BackendTLSPolicy",
  "ClusterRole",
  "ClusterRoleBinding",
  "ConfigMap",
  "CronJob",
  "CustomResourceDefinition",
  ["DaemonSet", "DeamonSet"],
  "Deployment",
  "DeviceClass",
  "Endpoint",
  "EndpointSlice",
  "Gateway",
  "GatewayClass",
  "GRPCRoute",
  "HorizontalPodAutoscaler",
  "HTTPRoute",
  "Ingress",
  "IngressClass",
  "Job",
  "Lease",
  "LimitRange",
  "ListenerSet",
  "MutatingAdmissionPolicy",
  "MutatingAdmissionPolicyBinding",
  "MutatingWebhookConfiguration",
  "NetworkPolicy",
  "PersistentVolume",
  "PersistentVolumeClaim",
  "Pod",
  "PodDisruptionBudget",
  "PriorityClass",
  "ReferenceGrant",
  "ReplicaSet",
  "ReplicationController",
  "ResourceClaim",
  "ResourceClaimTemplate",
  "Role",
  "RoleBinding",
  "RuntimeClass",
  "Secret",
  "Service",
  "StatefulSet",
  "StorageClass",
  "TCPRoute",
  "TLSRoute",
  "UDPRoute",
  "ValidatingAdmissionPolicy",
  "ValidatingAdmissionPolicyBinding",
  "ValidatingWebhookConfiguration",
  "VerticalPodAutoscaler",
] as const;

export const fetchTemplateInjectable = getInjectable({
  id: "fetch-create-resource-template",
  causesSideEffects: true,
  // Takes the file name without its extension: "Pod" asks for /templates/create-resource/Pod.yaml.
  // The path has no host, so it is resolved against the page's own address.
  instantiate: () => async (file: string) => {
    const answer = await fetch(`/templates/create-resource/${file}.yaml`);

    return answer.text();
  },
});

/** The templates that come with the application. Nobody waits for them before they are needed. */
export const ostrelCreateResourceTemplatesInjectable = make(
  "ostrel-create-resource-templates",
  async (di): Promise<TemplateGroup> => {
    // Fetching goes through its own injectable, so it can be overridden without touching the list.
    const fetchTemplate = di.inject(fetchTemplateInjectable);

    // The requests run side by side, but Promise.all keeps the order of the list, so the options
    // appear in the order of the kinds. If one request rejects, the whole group rejects.
    return {
      label: "ostrel",
      options: await Promise.all(
        kinds.map(async (kind) => {
          // A plain string serves as both label and file name. A pair splits them: users see
          // "DaemonSet" while DeamonSet.yaml is fetched, so the spelling in the pair has to match
          // the file.
          const [label, file] = typeof kind === "string" ? [kind, kind] : kind;

          return { label, value: await fetchTemplate(file) };
        }),
      ),
    };
  },
);
