/*
 * Declares the details of a node: rows read straight from the node object, then a section on its
 * resources and one on its pods. The rows are plain functions of the object, and helpers turn
 * conditions, taints and addresses into elements. The pods come from an index of the cluster's
 * pods by node, looked up by the node's name.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { formatNodeTaint, Node } from "#kube/kinds/node/node.ts";
import { podsByNodeForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import {
  type DetailsProps,
  nodePodDetailsListColumnInjectionToken,
} from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges, toConditions, toLines } from "#resources/details/page/values.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { NodeResources } from "./node-resources.tsx";

/**
 * The rest of the props, clusterId among them, go on to the table as tab. They are spread last, so
 * a prop of the same name in tab would win over those set here.
 */
const Pods = observer(({ object, ...tab }: DetailsProps) => {
  // The index belongs to one cluster, since node names can repeat between clusters.
  const getPods = useInject(podsByNodeForInjectionToken, { clusterId: tab.clusterId });

  return (
    <PodsTable
      columnInjectionToken={nodePodDetailsListColumnInjectionToken}
      pods={getPods({ node: object.getName() }).get()}
      {...tab}
    />
  );
});

export const nodeDetailsInjectable = getKindDetails(Node, {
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
        // A node that has not reported its status yet has no nodeInfo, and the empty object keeps
        // the destructuring from throwing.
        const { architecture } = object.status?.nodeInfo ?? {};

        // With "linux" and "amd64" this gives "linux (amd64)"; without an architecture the
        // brackets go too.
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
    { title: "Resources", orderNumber: 10, Component: NodeResources },
    { title: "Pods", orderNumber: 20, Component: Pods },
  ],
});
