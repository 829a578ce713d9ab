/*
 * Declares the list of nodes from its table kind, class and store. The status column gets several
 * words for one node: a ready node that is cordoned gives "Ready" and "SchedulingDisabled",
 * followed by the types of its warning conditions. Address columns share one function that is
 * first told which type of address to pick.
 */
import { Node, nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { nodesTableKind } from "#resources/kinds/table-kinds.ts";
import { ageColumn, nameColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

/** As kubectl has it, and what else there is to warn of. */
const getStatusWords = (node: Node) => [
  node.getActiveConditions().some(({ type }) => type === "Ready") ? "Ready" : "NotReady",
  ...(node.isUnschedulable() ? ["SchedulingDisabled"] : []),
  ...node.getWarningConditions().map(({ type }) => type),
];

/**
 * Takes the type first and returns the function that the column calls for each node. It gives an
 * array, as a node may have several addresses of one type, and an empty one if there are none or
 * no status.
 */
const getAddresses = (wanted: string) => (node: Node) =>
  (node.status?.addresses ?? [])
    .filter(({ type }) => type === wanted)
    .map(({ address }) => address);

export const nodeBunch = getKindList({
  id: nodesTableKind,
  kindClass: Node,
  storeInjectionToken: nodeStoreInjectionToken,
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
 * The table is identified by its kind, so this is the same value under another name.
 */
export const nodeTableId = nodeBunch.kind;
export const nodeColumnInjectionToken = nodeBunch.contributables.columnInjectionToken;
