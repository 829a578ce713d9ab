/*
 * Defines links to Kubernetes objects from both ends: the directive teaches a model to write them,
 * and the parser reads them back into the parts that locate an object. The parameter names in the
 * prompt text, in the examples and in the parser have to agree, or links written by the rules
 * would fail to open. The examples are built with toKubeResourceHref, so they follow the real
 * format by construction.
 */
import { canNameObject } from "#kube/api/paths.ts";
import { type KubeResourceLink, type LinkDirective, toKubeResourceHref } from "./contracts.ts";

/**
 * An empty value counts as missing, so "kind=" fails with the same message as a link without a
 * kind.
 */
const require = (parameters: URLSearchParams, name: string) => {
  const value = parameters.get(name);

  if (!value) {
    throw new Error(`The link to a Kubernetes resource has no "${name}"`);
  }

  return value;
};

/** Whether there can be an object that a link leads to. */
export const namesObject = (href: string): boolean => {
  // URL.parse gives null for a malformed address where new URL would throw. The empty list then
  // leaves both names undefined, so bad text from a model doesn't make this step fail while an
  // answer is drawn.
  const { name, namespace } = Object.fromEntries(URL.parse(href)?.searchParams ?? []);

  return canNameObject({ name, namespace });
};

/** Fails for a link that leaves out what is needed to find its object, or names what can't be one. */
export const parseKubeResourceHref = (href: string): KubeResourceLink => {
  const { searchParams } = new URL(href);
  // Only the exact text "true" marks a custom resource; any other value that isn't empty counts as
  // built in. A link without the parameter is refused rather than guessed at.
  const isCrd = require(searchParams, "isCrd") === "true";

  if (!namesObject(href)) {
    // If the name is absent or empty, the inner call throws first, and its message says that the
    // name is missing.
    throw new Error(`No object can have the name "${require(searchParams, "name")}"`);
  }

  // An absent namespace becomes undefined, which is right for cluster-scoped objects. The plural
  // name is demanded only with isCrd=true and is otherwise ignored, so its presence in the result
  // tells callers that the object is a custom resource.
  return {
    clusterId: require(searchParams, "clusterId"),
    kind: require(searchParams, "kind"),
    apiVersion: require(searchParams, "apiVersion"),
    name: require(searchParams, "name"),
    namespace: searchParams.get("namespace") ?? undefined,
    ...(isCrd && { pluralResourceName: require(searchParams, "pluralResourceName") }),
  };
};

/**
 * The part that both link patterns in the description share. Each of them appends its own isCrd,
 * and the one for custom resources also the plural name.
 */
const target =
  "kube-resource://?clusterId={clusterId}&kind={Kind}&apiVersion={apiVersion}&name={resource-name}&namespace={namespace}";

const description = `CRITICAL: When mentioning ANY individual Kubernetes resource by name in your response, you MUST format it as a clickable link.

For built-in resources: [resource-name](${target}&isCrd=false)
For custom resources: [resource-name](${target}&isCrd=true&pluralResourceName={plural})

For cluster-scoped resources, omit the namespace parameter.

IMPORTANT RULES:
- clusterId: the real cluster id from the context, never a made-up one
- kind: the exact Kubernetes kind. For custom resources, the kind that the CRD defines
- isCrd: false for built-in kinds and for CustomResourceDefinition objects themselves, true for instances of a CRD
- pluralResourceName: required with isCrd=true. It is spec.names.plural of the CRD
- apiVersion: the current stable version:
  - v1: Pod, Service, ConfigMap, Secret, Namespace, Node
  - apps/v1: Deployment, StatefulSet, DaemonSet, ReplicaSet
  - batch/v1: Job, CronJob
  - networking.k8s.io/v1: Ingress, NetworkPolicy, IngressClass
  - rbac.authorization.k8s.io/v1: Role, RoleBinding, ClusterRole, ClusterRoleBinding
  - policy/v1: PodDisruptionBudget
  - storage.k8s.io/v1: StorageClass, VolumeAttachment
  - apiextensions.k8s.io/v1: CustomResourceDefinition
- name: the exact name of the resource. That of a CRD is {plural}.{group}
- namespace: required for namespaced resources
- No backticks around resource names, and no plain mentions of them
- EVERY mention of a specific resource must be a link`;

type Mention = readonly [
  sentence: string,
  name: string,
  kind: string,
  apiVersion: string,
  namespace?: string,
  pluralResourceName?: string | undefined,
  /** Where the sentence does not have the full name. */
  mentionedAs?: string,
];

/**
 * Each sentence has to contain the name, or else the text in mentionedAs, letter for letter,
 * because that is what gets replaced. The pod comes as "nginx pod" while its name is
 * nginx-deployment-abc123, so it needs mentionedAs. Rows without a namespace are cluster-scoped,
 * and only rows with a plural name come out as isCrd=true. The CustomResourceDefinition rows have
 * none, in line with the rule for them in the description.
 */
const mentions: readonly Mention[] = [
  [
    "The nginx pod is failing",
    "nginx-deployment-abc123",
    "Pod",
    "v1",
    "default",
    undefined,
    "nginx pod",
  ],
  ["The api-service service has no endpoints", "api-service", "Service", "v1", "production"],
  ["The frontend deployment has 3 replicas", "frontend", "Deployment", "apps/v1", "default"],
  ["Check the app-config config map", "app-config", "ConfigMap", "v1", "default"],
  ["Pod worker-7d9f is in CrashLoopBackOff", "worker-7d9f", "Pod", "v1", "jobs"],
  ["The secret db-credentials is missing", "db-credentials", "Secret", "v1", "default"],
  ["The postgres stateful set is ready", "postgres", "StatefulSet", "apps/v1", "database"],
  ["Node worker-node-1 is ready", "worker-node-1", "Node", "v1"],
  ["The monitoring namespace has 12 pods", "monitoring", "Namespace", "v1"],
  ["The fluentd daemon set runs on all nodes", "fluentd", "DaemonSet", "apps/v1", "kube-system"],
  ["The backup cron job is scheduled", "backup", "CronJob", "batch/v1", "default"],
  ["The migrate-db job has completed", "migrate-db", "Job", "batch/v1", "default"],
  [
    "The web-ingress ingress routes the traffic",
    "web-ingress",
    "Ingress",
    "networking.k8s.io/v1",
    "default",
  ],
  [
    "The podinfo HelmRelease is not ready",
    "podinfo",
    "HelmRelease",
    "helm.toolkit.fluxcd.io/v2beta1",
    "flux-system",
    "helmreleases",
  ],
  [
    "The reviews VirtualService splits the traffic",
    "reviews",
    "VirtualService",
    "networking.istio.io/v1beta1",
    "default",
    "virtualservices",
  ],
  [
    "The CRD certificates.cert-manager.io is installed",
    "certificates.cert-manager.io",
    "CustomResourceDefinition",
    "apiextensions.k8s.io/v1",
  ],
  [
    "The definition helmreleases.helm.toolkit.fluxcd.io belongs to Flux",
    "helmreleases.helm.toolkit.fluxcd.io",
    "CustomResourceDefinition",
    "apiextensions.k8s.io/v1",
  ],
];

export const kubeResourceDirective: LinkDirective = {
  kind: "kube-resource",
  title: "Kubernetes Resource Links",
  description,
  examples: mentions.map(
    ([input, name, kind, apiVersion, namespace, pluralResourceName, mentionedAs = name]) => {
      // Parameters that are undefined are dropped, so the row for worker-node-1 yields a link
      // without a namespace, as the rules ask.
      const href = toKubeResourceHref({
        clusterId: "my-cluster",
        kind,
        apiVersion,
        name,
        namespace,
        pluralResourceName,
      });

      // Only the first occurrence is replaced, and the link text is the full name: "The nginx pod
      // is failing" becomes "The", a link reading nginx-deployment-abc123, and "is failing".
      return { input, output: input.replace(mentionedAs, `[${name}](${href})`) };
    },
  ),
};
