/*
 * Gives Prometheus and kube-state-metrics each an account in the namespace, a role for the whole
 * cluster, and a binding that joins the two. Only the names link them: an account bears the plain
 * name and its role the same name after "ostrel-", so both must be spelled alike here and in the
 * pod templates that run as these accounts. None of it depends on a switch, so it's rendered even
 * when the program itself is off.
 */
import type { TemplateFile } from "#kube/manifests/contracts.ts";

/** The account of a program of the stack, and the role that it has in the whole cluster. */
const getAccount = (name: string) => `
apiVersion: v1
kind: ServiceAccount
metadata:
  name: ${name}
  namespace: ostrel-metrics
`;

/**
 * For "prometheus" this joins the role ostrel-prometheus to the account prometheus. The role has
 * to be declared under exactly that name, as a binding to an absent role grants nothing.
 * Kubernetes refuses another roleRef on a binding that exists, so a new role name needs a new
 * binding name too, which the shared prefix sees to.
 */
const getBinding = (name: string) => `
apiVersion: rbac.authorization.k8s.io/v1
kind: ClusterRoleBinding
metadata:
  name: ostrel-${name}
roleRef:
  apiGroup: rbac.authorization.k8s.io
  kind: ClusterRole
  name: ostrel-${name}
subjects:
- kind: ServiceAccount
  name: ${name}
  namespace: ostrel-metrics
`;

export const prometheusServiceAccount: TemplateFile = {
  filePath: "03-service-account.yml",
  contents: getAccount("prometheus"),
};

/**
 * Discovery of targets needs list and watch on nodes, services, endpoints and pods. The kubelet
 * checks nodes/metrics before it answers a scrape, and the API server checks the URL /metrics,
 * which only a cluster role can grant.
 */
export const prometheusClusterRole: TemplateFile = {
  filePath: "05-clusterrole.yml",
  contents: `
apiVersion: rbac.authorization.k8s.io/v1
kind: ClusterRole
metadata:
  name: ostrel-prometheus
rules:
- apiGroups: [""]
  resources: [nodes, nodes/proxy, nodes/metrics, services, endpoints, pods, ingresses, configmaps]
  verbs: [get, list, watch]
- nonResourceURLs: [/metrics]
  verbs: [get]
`,
};

export const prometheusClusterRoleBinding: TemplateFile = {
  filePath: "06-clusterrole-binding.yml",
  contents: getBinding("prometheus"),
};

/**
 * It keeps a running view of the objects, hence list and watch without get. The two reviews at the
 * end are requests that are posted and not stored, so create is their verb.
 */
export const kubeStateMetricsClusterRole: TemplateFile = {
  filePath: "12-kube-state-metrics-clusterrole.yml",
  contents: `
apiVersion: rbac.authorization.k8s.io/v1
kind: ClusterRole
metadata:
  name: ostrel-kube-state-metrics
rules:
- apiGroups: [""]
  resources:
  - configmaps
  - secrets
  - nodes
  - pods
  - services
  - resourcequotas
  - replicationcontrollers
  - limitranges
  - persistentvolumeclaims
  - persistentvolumes
  - namespaces
  - endpoints
  verbs: [list, watch]
- apiGroups: [extensions]
  resources: [daemonsets, deployments, replicasets, ingresses]
  verbs: [list, watch]
- apiGroups: [networking.k8s.io]
  resources: [ingresses, networkpolicies]
  verbs: [list, watch]
- apiGroups: [apps]
  resources: [statefulsets, daemonsets, deployments, replicasets]
  verbs: [list, watch]
- apiGroups: [batch]
  resources: [cronjobs, jobs]
  verbs: [list, watch]
- apiGroups: [autoscaling]
  resources: [horizontalpodautoscalers]
  verbs: [list, watch]
- apiGroups: [policy]
  resources: [poddisruptionbudgets]
  verbs: [list, watch]
- apiGroups: [certificates.k8s.io]
  resources: [certificatesigningrequests]
  verbs: [list, watch]
- apiGroups: [storage.k8s.io]
  resources: [storageclasses, volumeattachments]
  verbs: [list, watch]
- apiGroups: [admissionregistration.k8s.io]
  resources: [mutatingwebhookconfigurations, validatingwebhookconfigurations]
  verbs: [list, watch]
- apiGroups: [coordination.k8s.io]
  resources: [leases]
  verbs: [list, watch]
- apiGroups: [scheduling.k8s.io]
  resources: [priorityclasses]
  verbs: [list, watch]
- apiGroups: [authentication.k8s.io]
  resources: [tokenreviews]
  verbs: [create]
- apiGroups: [authorization.k8s.io]
  resources: [subjectaccessreviews]
  verbs: [create]
`,
};

export const kubeStateMetricsServiceAccount: TemplateFile = {
  filePath: "12.kube-state-metrics-sa.yml",
  contents: getAccount("kube-state-metrics"),
};

export const kubeStateMetricsClusterRoleBinding: TemplateFile = {
  filePath: "13-kube-state-metrics-clusterrole-binding.yml",
  contents: getBinding("kube-state-metrics"),
};
