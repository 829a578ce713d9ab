import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { cpuUnitsToNumber, parseAndFormatBytes } from "#core/utilities/texts/quantities.ts";
import { formatNodeTaint, Node } from "#kube/kinds/node/node.ts";
import { podsByNodeForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges, toConditions, toLines } from "#resources/details/page/values.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";

const Pods = observer(({ object, ...tab }: DetailsProps) => {
  const getPods = useInject(podsByNodeForInjectionToken, { clusterId: tab.clusterId });

  return <PodsTable pods={getPods({ node: object.getName() }).get()} {...tab} />;
});

type Resource = {
  readonly name: string;
  readonly capacity?: string;
  readonly allocatable?: string | undefined;
};

const format = (name: string, quantity: string | undefined) => {
  if (quantity === undefined) {
    return "--";
  }

  if (name === "cpu") {
    return cpuUnitsToNumber(quantity);
  }

  return name === "memory" || name.endsWith("storage") || name.startsWith("hugepages")
    ? parseAndFormatBytes(quantity)
    : quantity;
};

const columns = [
  { id: "name", header: "Resource", renderValue: ({ name }: Resource) => name },
  {
    id: "capacity",
    header: "Capacity",
    renderValue: ({ name, capacity }: Resource) => format(name, capacity),
  },
  {
    id: "allocatable",
    header: "Allocatable",
    renderValue: ({ name, allocatable }: Resource) => format(name, allocatable),
  },
];

const Resources = ({ object: { status } }: DetailsProps<Node>) => (
  <DetailItemTable
    items={Object.entries(status?.capacity ?? {}).map(([name, capacity]) => ({
      name,
      capacity,
      allocatable: status?.allocatable?.[name],
    }))}
    columns={columns}
    getRowId={({ name }) => name}
  />
);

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
        const { architecture } = object.status?.nodeInfo ?? {};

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
