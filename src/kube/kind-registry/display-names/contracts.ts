/*
 * Finds the names that users read for resources and for pages of a cluster. Two tables map paths
 * without a version to names and are joined into one map, which the lookups ask first after taking
 * the version out of the given path. For a path that isn't there, `getKubeResourceName` can only
 * capitalise the last segment, while `getNameOfKind` also has the kind and splits it into words.
 */
import { upperFirst, words } from "es-toolkit";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";

type DisplayName = {
  /** The path at the API server without its version, or that of a page. */
  readonly apiBase: string;
  readonly name: string;
  readonly isKubeResource: boolean;
};

const toDisplayNames = (
  names: Readonly<Record<string, string>>,
  isKubeResource: boolean,
): readonly DisplayName[] =>
  Object.entries(names).map(([apiBase, name]) => ({ apiBase, name, isKubeResource }));

/**
 * Keys must leave out the version, since lookups do: a key of `/apis/apps/v1/deployments` would
 * never be found.
 */
export const kubeDisplayNames = toDisplayNames(
  {
    "/apis/argoproj.io/appprojects": "Projects",
    "/apis/gateway.networking.k8s.io/backendtlspolicies": "Backend TLS Policies",
    "/apis/rbac.authorization.k8s.io/clusterrolebindings": "Cluster Role Bindings",
    "/apis/rbac.authorization.k8s.io/clusterroles": "Cluster Roles",
    "/apis/cluster.k8s.io/clusters": "Clusters",
    "/api/configmaps": "Config Maps",
    "/apis/batch/cronjobs": "Cron Jobs",
    "/apis/apiextensions.k8s.io/customresourcedefinitions": "Custom Resource Definitions",
    "/apis/apps/daemonsets": "Daemon Sets",
    "/apis/apps/deployments": "Deployments",
    "/apis/resource.k8s.io/deviceclasses": "Device Classes",
    "/apis/discovery.k8s.io/endpointslices": "Endpoint Slices",
    "/api/endpoints": "Endpoints",
    "/api/events": "Events",
    "/apis/gateway.networking.k8s.io/gatewayclasses": "Gateway Classes",
    "/apis/gateway.networking.k8s.io/gateways": "Gateways",
    "/apis/gateway.networking.k8s.io/grpcroutes": "gRPC Routes",
    "/apis/gateway.networking.k8s.io/httproutes": "HTTP Routes",
    "/apis/autoscaling/horizontalpodautoscalers": "Horizontal Pod Autoscalers",
    "/apis/networking.k8s.io/ingressclasses": "Ingress Classes",
    "/apis/networking.k8s.io/ingresses": "Ingresses",
    "/apis/batch/jobs": "Jobs",
    "/apis/coordination.k8s.io/leases": "Leases",
    "/api/limitranges": "Limit Ranges",
    "/apis/gateway.networking.k8s.io/listenersets": "Listener Sets",
    "/apis/admissionregistration.k8s.io/mutatingadmissionpolicies": "Mutating Admission Policies",
    "/apis/admissionregistration.k8s.io/mutatingadmissionpolicybindings":
      "Mutating Admission Policy Bindings",
    "/apis/admissionregistration.k8s.io/mutatingwebhookconfigurations":
      "Mutating Webhook Configurations",
    "/api/namespaces": "Namespaces",
    "/apis/networking.k8s.io/networkpolicies": "Network Policies",
    "/api/nodes": "Nodes",
    "/api/persistentvolumeclaims": "Persistent Volume Claims",
    "/api/persistentvolumes": "Persistent Volumes",
    "/apis/policy/poddisruptionbudgets": "Pod Disruption Budgets",
    "/apis/policy/podsecuritypolicies": "Pod Security Policies",
    "/api/pods": "Pods",
    "/apis/scheduling.k8s.io/priorityclasses": "Priority Classes",
    "/apis/apps/replicasets": "Replica Sets",
    "/api/replicationcontrollers": "Replication Controllers",
    "/apis/gateway.networking.k8s.io/referencegrants": "Reference Grants",
    "/apis/resource.k8s.io/resourceclaimtemplates": "Resource Claim Templates",
    "/apis/resource.k8s.io/resourceclaims": "Resource Claims",
    "/api/resourcequotas": "Resource Quotas",
    "/apis/resource.k8s.io/resourceslices": "Resource Slices",
    "/apis/rbac.authorization.k8s.io/rolebindings": "Role Bindings",
    "/apis/rbac.authorization.k8s.io/roles": "Roles",
    "/apis/node.k8s.io/runtimeclasses": "Runtime Classes",
    "/api/secrets": "Secrets",
    "/api/serviceaccounts": "Service Accounts",
    "/api/services": "Services",
    "/apis/apps/statefulsets": "Stateful Sets",
    "/apis/storage.k8s.io/storageclasses": "Storage Classes",
    "/apis/gateway.networking.k8s.io/tcproutes": "TCP Routes",
    "/apis/gateway.networking.k8s.io/tlsroutes": "TLS Routes",
    "/apis/gateway.networking.k8s.io/udproutes": "UDP Routes",
    "/apis/admissionregistration.k8s.io/validatingadmissionpolicies":
      "Validating Admission Policies",
    "/apis/admissionregistration.k8s.io/validatingadmissionpolicybindings":
      "Validating Admission Policy Bindings",
    "/apis/admissionregistration.k8s.io/validatingwebhookconfigurations":
      "Validating Webhook Configurations",
    "/apis/autoscaling.k8s.io/verticalpodautoscalers": "Vertical Pod Autoscalers",
  },
  true,
);

/** Pages of clusters that are named among their resources. */
export const displayNamesForNonKubeResourcesMasqueradingAsKubeResources = toDisplayNames(
  {
    "/overview": "Cluster Overview",
    "/workloads": "Workloads Overview",
    "/helm/charts": "Helm Charts",
    "/helm/releases": "Helm Releases",
    "/port-forwards": "Port Forwards",
    "/flux": "Flux",
    "/argocd": "Argo CD",
    "/argocd/repositories": "Argo CD Repositories",
    "/argocd/clusters": "Argo CD Clusters",
    "/applications": "Applications",
    "/cost-monitoring": "Cost Monitoring",
    "/security-center/roles": "Security Roles",
    "/security-center/resources": "Security Resources",
    "/security-center/overview": "Security Overview",
    "/security-center/images": "Security Images",
  },
  false,
);

/**
 * If a path stood in both tables, the page's name would win, as a later entry of a `Map` replaces
 * an earlier one.
 */
const names = new Map(
  [...kubeDisplayNames, ...displayNamesForNonKubeResourcesMasqueradingAsKubeResources].map(
    ({ apiBase, name }) => [apiBase, name],
  ),
);

/**
 * Takes out the version only as the last segment but one: `/apis/apps/v1/deployments` becomes
 * `/apis/apps/deployments`. The lookahead requires the plural after it without consuming it, so
 * the plural stays. A path without a version comes back unchanged.
 */
const withoutVersion = (apiBase: string) => apiBase.replace(/\/v\d\w*(?=\/[^/]+$)/, "");

/** "Config Maps" for "/api/v1/configmaps", with its version or without. */
export const getKubeResourceName = (apiBase: string): string => {
  // Without a slash `lastIndexOf` gives -1, so the slice starts at 0 and takes the whole text.
  const pluralName = apiBase.slice(apiBase.lastIndexOf("/") + 1);

  // An unknown `/apis/example.com/v1/backuppolicies` becomes `Backuppolicies`, as the path doesn't
  // show where its words part.
  return names.get(withoutVersion(apiBase)) ?? upperFirst(pluralName);
};

type ResourceOfCluster = { readonly clusterId: string; readonly apiBase: string };

/**
 * Keyed by both fields, so the same path can have different names in two clusters.
 */
export const kubeResourceNameLifecycle = getKeyedSingletonLifecycleForObject<ResourceOfCluster>()(
  "clusterId",
  "apiBase",
)();

/** The same for extensions, which ask for it by cluster. */
export const kubeResourceNameInjectionToken = getInjectionToken<string, ResourceOfCluster>({
  id: "kube-resource-name",
});

/**
 * The capitals of the kind show where words part, and the path has the plural's true ending;
 * neither is enough alone.
 */
type KindClass = { readonly kind: string; readonly apiBase: string };

/** The plural of a kind, in words: "Network Policies" for the class of network policies. */
export const getPluralOfKind = ({ kind, apiBase }: KindClass): string => {
  const plural = apiBase.slice(apiBase.lastIndexOf("/") + 1);
  // Finds where the plural departs from the kind in lower case. `networkpolicies` and
  // `NetworkPolicy` agree up to index 12, where `i` meets `y`. Past the end of the kind there is
  // undefined, which differs from any letter: `pods` departs from `Pod` at 3.
  const differsAt = Array.from(plural).findIndex(
    (letter, at) => letter !== kind[at]?.toLowerCase(),
  );
  // -1 means that the whole plural agrees with the kind, as `endpoints` does with `Endpoints`.
  const common = differsAt === -1 ? plural.length : differsAt;
  const text = words(kind).join(" ");

  // The text is longer than the kind by its added spaces, so the cut allows for them: `Network
  // Policy` has 14 characters and its kind 13, so 14 - 13 + 12 = 13 stay, `Network Polic`, and
  // `ies` follows. This needs the spaces to lie before the cut, as they do when only the last
  // word's ending changes.
  return text.slice(0, text.length - kind.length + common) + plural.slice(common);
};

/** The name of a kind's objects as users read it: "gRPC Routes". */
export const getNameOfKind = (kindClass: KindClass): string =>
  names.get(withoutVersion(kindClass.apiBase)) ?? getPluralOfKind(kindClass);
