import type { Toleration } from "kubernetes-types/core/v1.d.ts";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { podsByOwnerIdForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { Workload } from "#kube/kinds/workload/workload.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toBadges, toConditions } from "#resources/details/page/values.tsx";
import { PodContainer } from "./pod-container.tsx";
import { PodsTable } from "./pods-table.tsx";

// What the details of everything have in common that makes pods of a template

const formatToleration = ({ key, operator, value, effect }: Toleration) => {
  const taint = operator === "Exists" || value === undefined ? key : `${key}=${value}`;

  return [taint ?? "everything", effect].filter(Boolean).join(":");
};

export const toTolerations = (tolerations: readonly Toleration[]) =>
  toBadges([...new Set(tolerations.map(formatToleration))]);

type Props = DetailsProps<Workload>;

export const workloadRows = [
  ["Selector", ({ object }: Props) => toBadges(object.getSelectors())],
  ["Conditions", ({ object }: Props) => toConditions(object.getConditions())],
  ["Node Selector", ({ object }: Props) => toBadges(object.getNodeSelectors())],
  ["Tolerations", ({ object }: Props) => toTolerations(object.getTolerations())],
] as const;

const OwnedPods = observer(({ object, ...tab }: DetailsProps) => {
  const getPods = useInject(podsByOwnerIdForInjectionToken, { clusterId: tab.clusterId });

  return (
    <PodsTable
      pods={getPods({ ownerId: object.getId(), namespace: object.getNs() ?? "" }).get()}
      {...tab}
    />
  );
});

export const ownedPodsSection = { title: "Pods", orderNumber: 10, Component: OwnedPods };

/** The containers that its pods will have. */
export const templateSection = {
  title: "Pod Template",
  orderNumber: 30,
  Component: ({ object, ...tab }: Props) => {
    const { metadata, spec } = object.getTemplate();
    const pod = new Pod({ metadata: { ...metadata, name: "", namespace: object.getNs() }, spec });

    return pod
      .getAllContainers()
      .map((container) => (
        <PodContainer key={container.name} pod={pod} container={container} {...tab} />
      ));
  },
};
