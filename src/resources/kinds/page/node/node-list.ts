import { Node, nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const nodeBunch = getKindList({
  id: "nodes",
  kindClass: Node,
  storeInjectionToken: nodeStoreInjectionToken,
  isMadeByCluster: true,
  columns: [
    ["Taints", 70, (node) => node.getTaints().length],
    ["Roles", 130, (node) => node.getRoleLabels()],
    [
      "Internal IP",
      120,
      (node) =>
        (node.status?.addresses ?? [])
          .filter(({ type }) => type === "InternalIP")
          .map(({ address }) => address),
    ],
    ["Version", 110, (node) => node.getKubeletVersion()],
    ["OS image", 180, (node) => node.getOsImage()],
    ["Kernel", 150, (node) => node.status?.nodeInfo?.kernelVersion],
    ["Container runtime", 160, (node) => node.status?.nodeInfo?.containerRuntimeVersion],
    ["Conditions", 120, (node) => node.getNodeConditionText()],
  ],
});

export const nodeTableId = nodeBunch.kind;
export const nodeColumnInjectionToken = nodeBunch.contributables.columnInjectionToken;
