/*
 * Holds the PromQL for every category of metrics, in the flavours that the installations need. A
 * flavour is a table from category to a function that gets the prepared parts of a query and
 * returns texts by query name; getWriter turns such a table into a WriteQuery. Two flavours share
 * one builder and differ in the label that names the node. The third joins with kube_pod_info to
 * learn the node. Queries for volumes, ingresses and the latest values of pods are common to all.
 */
import type { MetricsQuery } from "#metrics/sources/contracts.ts";

/** Writes the PromQL of a query. Rates are taken over the window, such as "1m". */
export type WriteQuery = (query: MetricsQuery, rateWindow: string) => string;

/**
 * Serves both for the options of a query and for finished texts by query name.
 */
type Texts = Readonly<Record<string, string>>;

/** What the queries of a category are made of. */
type Parts = {
  readonly options: Texts;
  /**
   * The window as it stands between the brackets of a range, such as "60s".
   */
  readonly rate: string;
  /** Matchers of the container, before which or after which others stand. */
  readonly andContainer: string;
  readonly containerAnd: string;
};

/**
 * From category to the function that writes all queries of it. Only the one that was asked for is
 * used, so the functions must cope with options that matter to their other queries only.
 */
type Queries = Readonly<Record<string, (parts: Parts) => Texts>>;

/**
 * The second argument changes nothing but the wording of the error.
 */
const getWriter =
  (queries: Queries, nameOfKind: "kind" | "category"): WriteQuery =>
  ({ kind, queryName, options }, rate) => {
    // Matched as a regular expression, so ".+" stands for any container with a name.
    const container = options.container && `container=~"${options.container}"`;

    // For the container ".+", andContainer is ,container=~".+" and containerAnd is
    // container=~".+", with the comma at the end. Without a container both are empty, and the
    // matchers around them stay valid without a stray comma.
    const text = queries[kind]?.({
      options: options as Texts,
      rate,
      andContainer: container ? `,${container}` : "",
      containerAnd: container ? `${container},` : "",
    })[queryName];

    // An unknown category and an unknown name both end up here, thanks to the optional call. This
    // throws and gives no Result, so an async caller rejects.
    if (text === undefined) {
      throw new Error(`Unknown queryName="${queryName}" for ${nameOfKind}="${kind}"`);
    }

    return text;
  };

/**
 * The status pattern goes into a quoted PromQL string, which has escapes of its own. That is why
 * callers write four backslashes: two remain in the text, and PromQL reads them as one, giving
 * ^2\d*.
 */
const getBytesSentQuery = (
  rate: string,
  { ingress, namespace }: Texts,
  statusPattern: string,
  comma: string,
) =>
  `sum(rate(nginx_ingress_controller_bytes_sent_sum{ingress="${ingress}"${comma}namespace="${namespace}"${comma}status=~"${statusPattern}"}[${rate}])) by (ingress, namespace)`;

/** The same for all: they are about series of the kubelet and of the ingress controller. */
const getCommonQueries = (comma: string): Queries => ({
  // Volumes report gauges, so there is no rate here and the window is not used.
  pvc: ({ options: { pvc, namespace } }) => {
    const matchers = `{persistentvolumeclaim="${pvc}"${comma}namespace="${namespace}"}`;
    const grouping = "by (persistentvolumeclaim, namespace)";

    return {
      diskUsage: `sum(kubelet_volume_stats_used_bytes${matchers}) ${grouping}`,
      diskCapacity: `sum(kubelet_volume_stats_capacity_bytes${matchers}) ${grouping}`,
    };
  },

  ingress: ({ options, rate }) => {
    // Includes the range, so it fits only inside rate and similar functions.
    const matchers = `{ingress="${options.ingress}"${comma}namespace="${options.namespace}"}[${rate}]`;
    const grouping = "by (ingress, namespace)";

    return {
      bytesSentSuccess: getBytesSentQuery(rate, options, "^2\\\\d*", comma),
      bytesSentFailure: getBytesSentQuery(rate, options, "^5\\\\d*", comma),
      requestDurationSeconds: `sum(rate(nginx_ingress_controller_request_duration_seconds_sum${matchers})) ${grouping}`,
      responseDurationSeconds: `sum(rate(nginx_ingress_controller_response_duration_seconds_sum${matchers})) ${grouping}`,
    };
  },

  "latest-pods-metrics": ({ options: { namespace }, rate }) => {
    // Starts with a comma, as it always follows other matchers. Several namespaces arrive as
    // "a|b", hence the match by pattern.
    const ofNamespace = namespace ? `,namespace=~"${namespace}"` : "";

    // Some clusters measure pods as a whole only.
    const sumByPod = (write: (matchers: string) => string) =>
      `sum(${write(`{container!="",container!="POD"${ofNamespace}}`)}) by (namespace, pod) or sum(${write(`{container="",pod!=""${ofNamespace}}`)}) by (namespace, pod)`;

    // In sumByPod, "or" keeps everything on its left and adds from the right only those pairs of
    // namespace and pod that the left lacks. So a pod with values per container is never counted
    // again through its total.
    return {
      // Between the last two samples: over the whole window, a pod that is younger seems to use next to nothing.
      cpuUsage: sumByPod(
        (matchers) => `irate(container_cpu_usage_seconds_total${matchers}[${rate}])`,
      ),
      memoryUsage: sumByPod((matchers) => `container_memory_working_set_bytes${matchers}`),
    };
  },
});

/**
 * Used memory as the total less what is free, in buffers or cached. It is a bare difference
 * without parentheses, so whoever multiplies it has to add them.
 */
const memoryOfNodes =
  "node_memory_MemTotal_bytes - node_memory_MemFree_bytes - node_memory_Buffers_bytes - node_memory_Cached_bytes";

/**
 * Puts the matchers behind each of the four names, as each contains "_bytes" once:
 * node_memory_MemFree_bytes becomes node_memory_MemFree_bytes{node=~"a|b"}. Matchers on the whole
 * difference would not be valid PromQL.
 */
const memoryOfSomeNodes = (matchers: string) =>
  memoryOfNodes.replaceAll("_bytes", `_bytes${matchers}`);

/**
 * One value per node for all nodes, in contrast to getNodeStates, which adds up chosen nodes.
 */
const capacities: Texts = {
  memoryCapacity: `sum(kube_node_status_capacity{resource="memory"}) by (node)`,
  memoryAllocatableCapacity: `sum(kube_node_status_allocatable{resource="memory"}) by (node)`,
  cpuCapacity: `sum(kube_node_status_capacity{resource="cpu"}) by (node)`,
  cpuAllocatableCapacity: `sum(kube_node_status_allocatable{resource="cpu"}) by (node)`,
};

/** What kube-state-metrics tells of some nodes. */
const getNodeStates = (nodes: string | undefined, grouping: string): Texts => {
  // The grouping brings its own leading space, so an empty one leaves a plain sum over all chosen
  // nodes.
  const sum = (name: string, resource: string) =>
    `sum(${name}{node=~"${nodes}", resource="${resource}"})${grouping}`;

  return {
    memoryRequests: sum("kube_pod_container_resource_requests", "memory"),
    memoryLimits: sum("kube_pod_container_resource_limits", "memory"),
    memoryCapacity: sum("kube_node_status_capacity", "memory"),
    memoryAllocatableCapacity: sum("kube_node_status_allocatable", "memory"),
    cpuRequests: sum("kube_pod_container_resource_requests", "cpu"),
    cpuLimits: sum("kube_pod_container_resource_limits", "cpu"),
    cpuCapacity: sum("kube_node_status_capacity", "cpu"),
    cpuAllocatableCapacity: sum("kube_node_status_allocatable", "cpu"),
    podCapacity: sum("kube_node_status_capacity", "pods"),
    podAllocatableCapacity: sum("kube_node_status_allocatable", "pods"),
  };
};

/** For installations whose node-exporter series have the node's name as a label. */
const getQueriesByNodeLabel = (
  label: "node" | "kubernetes_node",
  sumOfClusterBy: string,
  sumOfNodes: string,
): Queries => ({
  ...getCommonQueries(","),

  // The nodes arrive as a pattern such as "a|b". It is matched against the node label for
  // node-exporter series, but against instance for those of the kubelet.
  cluster: ({ options: { nodes }, rate, andContainer }) => {
    // Only the root file system counts, so that further mounts do not add to the size of a node.
    const root = `{${label}=~"${nodes}", mountpoint="/"}`;

    return {
      ...getNodeStates(nodes, " by (component)"),
      memoryUsage: `sum(${memoryOfSomeNodes(`{${label}=~"${nodes}"}`)}) by (${sumOfClusterBy})`,
      workloadMemoryUsage: `sum(container_memory_working_set_bytes{container!="POD"${andContainer},instance=~"${nodes}"}) by (component)`,
      cpuUsage: `sum(rate(node_cpu_seconds_total{${label}=~"${nodes}", mode=~"user|system"}[${rate}]))`,
      podUsage: `sum({__name__=~"kubelet_running_pod_count|kubelet_running_pods", instance=~"${nodes}"})`,
      fsSize: `sum(node_filesystem_size_bytes${root}) by (${label})`,
      fsUsage: `sum(node_filesystem_size_bytes${root} - node_filesystem_avail_bytes${root}) by (${label})`,
    };
  },

  // The same measures as for the cluster, but for all nodes at once and with one series for each,
  // so no pattern of nodes is needed.
  nodes: ({ rate, andContainer }) => ({
    ...capacities,
    memoryUsage: `${sumOfNodes}(${memoryOfNodes}) by (${label})`,
    workloadMemoryUsage: `sum(container_memory_working_set_bytes{container!="POD"${andContainer}}) by (instance)`,
    cpuUsage: `sum(rate(node_cpu_seconds_total{mode=~"user|system"}[${rate}])) by(${label})`,
    fsSize: `sum(node_filesystem_size_bytes{mountpoint="/"}) by (${label})`,
    fsUsage: `sum(node_filesystem_size_bytes{mountpoint="/"} - node_filesystem_avail_bytes{mountpoint="/"}) by (${label})`,
  }),

  pods: ({ options: { pods, namespace, selector }, rate, andContainer, containerAnd }) => {
    // Has no range, because gauges such as the memory use it too. The rate of the CPU adds the
    // window itself.
    const measured = `{container!="POD"${andContainer},pod=~"${pods}",namespace="${namespace}"}`;
    // Unlike the matchers above, this one already ends with the range.
    const ofFiles = `{${containerAnd} pod=~"${pods}", namespace="${namespace}"}[${rate}]`;
    // Network traffic belongs to the pod and not to a container, so no container is matched. The
    // text is then the same with and without one, which spares prometheus-source its second
    // request.
    const ofNetwork = `{pod=~"${pods}",namespace="${namespace}"}[${rate}]`;
    // Requests and limits come from kube-state-metrics, where the resource is a label and not part
    // of the name. No container is matched, so those of all containers add up.
    const asked = (resource: string) =>
      `{pod=~"${pods}",resource="${resource}",namespace="${namespace}"}`;
    // The selector lists the labels that remain, and so decides whether there is one series per
    // pod, per container or for all together.
    const sum = (series: string) => `sum(${series}) by (${selector})`;

    return {
      cpuUsage: sum(`rate(container_cpu_usage_seconds_total${measured}[${rate}])`),
      cpuRequests: sum(`kube_pod_container_resource_requests${asked("cpu")}`),
      cpuLimits: sum(`kube_pod_container_resource_limits${asked("cpu")}`),
      memoryUsage: sum(`container_memory_working_set_bytes${measured}`),
      memoryRequests: sum(`kube_pod_container_resource_requests${asked("memory")}`),
      memoryLimits: sum(`kube_pod_container_resource_limits${asked("memory")}`),
      fsUsage: sum(`container_fs_usage_bytes${measured}`),
      fsWrites: sum(`rate(container_fs_writes_bytes_total${ofFiles})`),
      fsReads: sum(`rate(container_fs_reads_bytes_total${ofFiles})`),
      networkReceive: sum(`rate(container_network_receive_bytes_total${ofNetwork})`),
      networkTransmit: sum(`rate(container_network_transmit_bytes_total${ofNetwork})`),
    };
  },
});

/**
 * The label "node" serves both the Helm chart and the custom kind.
 */
export const writeQueryByNode = getWriter(
  getQueriesByNodeLabel("node", "component", "sum"),
  "kind",
);

/**
 * The space in "sum " only shows in the text; PromQL reads both forms alike.
 */
export const writeQueryByKubernetesNode = getWriter(
  getQueriesByNodeLabel("kubernetes_node", "kubernetes_name", "sum "),
  "category",
);

/**
 * The value of kube_pod_info is 1, so multiplying by it changes no number. It only brings the node
 * label over from the pod with the same name and namespace. Matchers may follow directly, as the
 * text ends with the name of the series.
 */
const onPod = " * on (pod,namespace) group_left(node) kube_pod_info";
/**
 * Means the same as onPod and differs by one space in the text.
 */
const onPodOfNode = " * on (pod, namespace) group_left(node) kube_pod_info";

/** The queries for installations whose node-exporter series name the pod that measured, and not its node. */
export const writeQueryByPodInfo = getWriter(
  {
    ...getCommonQueries(", "),

    cluster: ({ options: { nodes }, rate, andContainer, containerAnd }) => {
      // With matchers the join also filters: samples of pods on other nodes find no partner and
      // drop out.
      const ofNodes = `${onPod}{node=~"${nodes}"}`;
      // The join is already part of it. In fsUsage both sides of the minus are joined on their
      // own, which works without parentheses because PromQL multiplies before it subtracts.
      const size = `node_filesystem_size_bytes{mountpoint="/"}${ofNodes}`;

      return {
        ...getNodeStates(nodes, ""),
        memoryUsage: `sum(${memoryOfSomeNodes(ofNodes)})`,
        workloadMemoryUsage: `sum(container_memory_working_set_bytes{${containerAnd}instance=~"${nodes}"}) by (component)`,
        cpuUsage: `sum(rate(container_cpu_usage_seconds_total{node=~"${nodes}"${andContainer}}[${rate}]))`,
        podUsage: `sum({__name__=~"kubelet_running_pod_count|kubelet_running_pods", node=~"${nodes}"})`,
        fsSize: `sum(${size})`,
        fsUsage: `sum(${size} - node_filesystem_avail_bytes{mountpoint="/"}${ofNodes})`,
      };
    },

    // Here the joins follow a whole difference, so the inner parentheses are needed. Without them
    // only the last operand would be multiplied, and the two sides of the minus would no longer
    // have the same labels.
    nodes: ({ rate, andContainer }) => ({
      ...capacities,
      memoryUsage: `sum((${memoryOfNodes})${onPodOfNode}) by (node)`,
      workloadMemoryUsage: `sum(container_memory_working_set_bytes{container!="POD"${andContainer}}) by (node)`,
      cpuUsage: `sum(rate(node_cpu_seconds_total{mode=~"user|system"}[${rate}])${onPodOfNode}) by (node)`,
      fsSize: `sum(node_filesystem_size_bytes{mountpoint="/"}${onPod}) by (node)`,
      fsUsage: `sum((node_filesystem_size_bytes{mountpoint="/"} - node_filesystem_avail_bytes{mountpoint="/"})${onPodOfNode}) by (node)`,
    }),

    pods: ({ options: { pods, namespace, selector }, rate, andContainer }) => {
      // Only CPU and memory are narrowed to a container. The file system and network queries use
      // ofPods, so their text does not depend on the container.
      const measured = `{pod=~"${pods}"${andContainer}, namespace="${namespace}"}`;
      // Without a range, as fsUsage is a gauge. The rates below add the window themselves.
      const ofPods = `{pod=~"${pods}", namespace="${namespace}"}`;
      const asked = (resource: string) =>
        `{pod=~"${pods}", resource="${resource}", namespace="${namespace}"}`;
      const sum = (series: string) => `sum(${series}) by (${selector})`;

      return {
        cpuUsage: sum(`rate(container_cpu_usage_seconds_total${measured}[${rate}])`),
        cpuRequests: sum(`kube_pod_container_resource_requests${asked("cpu")}`),
        cpuLimits: sum(`kube_pod_container_resource_limits${asked("cpu")}`),
        memoryUsage: sum(`container_memory_working_set_bytes${measured}`),
        memoryRequests: sum(`kube_pod_container_resource_requests${asked("memory")}`),
        memoryLimits: sum(`kube_pod_container_resource_limits${asked("memory")}`),
        fsUsage: sum(`container_fs_usage_bytes${ofPods}`),
        fsWrites: sum(`rate(container_fs_writes_bytes_total${ofPods}[${rate}])`),
        fsReads: sum(`rate(container_fs_reads_bytes_total${ofPods}[${rate}])`),
        networkReceive: sum(`rate(container_network_receive_bytes_total${ofPods}[${rate}])`),
        networkTransmit: sum(`rate(container_network_transmit_bytes_total${ofPods}[${rate}])`),
      };
    },
  },
  "category",
);
