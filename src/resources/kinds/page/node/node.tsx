/*
 * Holds both views of nodes, the list and the details, built from one kind bunch. The list derives
 * its status words and addresses from the node object. The details add two sections that need more
 * than the node: its resources, whose view can be replaced through an injection token, and its
 * pods, read from the index by node name. Components that read shared state are observers, so they
 * render again when that state changes.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatNodeTaint, type Node, nodeKindBunch } from "#kube/kinds/node/node.ts";
import { podsByNodeForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import {
  type DetailsProps,
  nodePodDetailsListColumnInjectionToken,
} from "#resources/details/items/contracts.ts";
import { nodeDetailsResourcesInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { useReplacement } from "#resources/details/page/replaceable.tsx";
import { toBadges, toConditions, toLines } from "#resources/details/page/values.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { ageColumn, nameColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { NodeResources } from "./node-resources.tsx";

/** As kubectl has it, and what else there is to warn of. */
const getStatusWords = (node: Node) => [
  node.getActiveConditions().some(({ type }) => type === "Ready") ? "Ready" : "NotReady",
  ...(node.isUnschedulable() ? ["SchedulingDisabled"] : []),
  ...node.getWarningConditions().map(({ type }) => type),
];

/**
 * Curried so that one function serves both address columns: getAddresses("InternalIP") is the
 * function called with each node. Addresses keep the order of the status, and a node without
 * status gives an empty array.
 */
const getAddresses = (wanted: string) => (node: Node) =>
  (node.status?.addresses ?? [])
    .filter(({ type }) => type === wanted)
    .map(({ address }) => address);

/**
 * A column is either a ready-made one, like nameColumn, or a tuple of title, size and a function
 * that reads the value. The function must cope with a node that has no status yet, hence the
 * optional chaining.
 */
export const nodeBunch = getKindList(nodeKindBunch, {
  isMadeByCluster: true,
  hasAllColumns: true,
  columns: [
    nameColumn,
    getStatusColumn(getStatusWords, { size: 170 }),
    ["Roles", 110, (node) => node.getRoleLabels()],
    ["Version", 110, (node) => node.getKubeletVersion()],
    ageColumn,
    ["Taints", 70, (node) => node.getTaints().length],
    ["Internal IP", 110, getAddresses("InternalIP")],
    ["External IP", 110, getAddresses("ExternalIP")],
    ["OS Image", 160, (node) => node.getOsImage()],
    ["Kernel", 130, (node) => node.status?.nodeInfo?.kernelVersion],
    ["Container Runtime", 150, (node) => node.status?.nodeInfo?.containerRuntimeVersion],
  ],
});

/**
 * Two of these names are bound to the same kind: the id of the table and the kind of the table are
 * one value. The rest is renamed because each list hands out the same property names.
 */
export const {
  kind: nodeTableId,
  kind: nodesTableKind,
  columnInjectionToken: nodeColumnInjectionToken,
  showTabBunch: showNodesTabBunch,
  showTabInjectionToken: showNodesTabInjectionToken,
  navigationTargetKind: nodesNavigationTargetKind,
  navigateToInjectionToken: navigateToNodesInjectionToken,
} = nodeBunch;

/**
 * Lets a registered view take the place of the built-in resources table.
 */
const Resources = observer((props: DetailsProps<Node>) => {
  // The replacement shows one type of amount at a time, so it is rendered twice, and it gets only
  // the node, not the cluster or tab. The built-in table is then not mounted, and so it sends no
  // request for pods.
  const Table = useReplacement(nodeDetailsResourcesInjectionToken);

  return Table ? (
    <>
      <Table type="capacity" node={props.object} />
      <Table type="allocatable" node={props.object} />
    </>
  ) : (
    <NodeResources {...props} />
  );
});

/**
 * Everything but the object is passed on as tab, including the clusterId that also picks the
 * index.
 */
const Pods = observer(({ object, ...tab }: DetailsProps) => {
  // Only the lookup is injected here; calling get() during the render is what makes the observer
  // follow the node's pods as they come and go.
  const getPods = useInject(podsByNodeForInjectionToken, { clusterId: tab.clusterId });

  return (
    <PodsTable
      columnInjectionToken={nodePodDetailsListColumnInjectionToken}
      pods={getPods({ node: object.getName() }).get()}
      {...tab}
    />
  );
});

/**
 * Rows are functions called with the details' props, so they read the current object rather than a
 * copy made when the details were declared. Missing status fields give undefined instead of
 * throwing.
 */
export const nodeDetailsInjectable = getKindDetails(nodeKindBunch, {
  firstRows: [
    ["Conditions", ({ object }) => toConditions(object.getConditions())],
    ["Roles", ({ object }) => object.getRoleLabels()],
  ],
  rows: [
    [
      "Addresses",
      ({ object }) =>
        toLines(object.status?.addresses?.map(({ type, address }) => `${type}: ${address}`)),
    ],
    ["Taints", ({ object }) => toBadges(object.getTaints().map(formatNodeTaint))],
    [
      "OS",
      ({ object }) => {
        // Before the first status report nodeInfo is missing, and the fallback leaves architecture
        // undefined.
        const { architecture } = object.status?.nodeInfo ?? {};

        // For example "linux (arm64)", or just "linux" when the architecture is unknown.
        return `${object.getOperatingSystem()}${architecture ? ` (${architecture})` : ""}`;
      },
    ],
    ["OS Image", ({ object }) => object.getOsImage()],
    ["Kernel Version", ({ object }) => object.status?.nodeInfo?.kernelVersion],
    ["Container Runtime", ({ object }) => object.status?.nodeInfo?.containerRuntimeVersion],
    ["Kubelet Version", ({ object }) => object.getKubeletVersion()],
    ["Pod CIDRs", ({ object }) => object.spec.podCIDRs],
  ],
  sections: [
    { title: "Resources", orderNumber: 10, Component: Resources },
    { title: "Pods", orderNumber: 20, Component: Pods },
  ],
});
