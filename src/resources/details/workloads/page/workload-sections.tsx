/*
 * Builds the rows and sections that workloads share in their details: selectors, conditions,
 * tolerations, the pods they own and their pod template. Small formatters turn tolerations and
 * update strategies into short texts, while the rows read the workload through its getters.
 * Tolerations go through a replaceable view, so what is drawn for them can be swapped by
 * injection. The pods come from an index by owner and follow it as it changes.
 */
import type { Toleration } from "kubernetes-types/core/v1.d.ts";
import type { LabelSelector } from "kubernetes-types/meta/v1.d.ts";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { podsByOwnerIdForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { Workload } from "#kube/kinds/workload/workload.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { podTolerationsInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { formatExpressions } from "#resources/details/page/format-selector.ts";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges, toConditions } from "#resources/details/page/values.tsx";
import { getTemplateSection } from "./pod-template.tsx";
import { PodsTable } from "./pods-table.tsx";

// What the details of everything have in common that makes pods of a template

const formatToleration = ({ key, operator, value, effect, tolerationSeconds }: Toleration) => {
  // "Exists" matches whatever value the taint has, so only the key is told. Without a key this
  // stays undefined, which the return below words as "everything".
  const taint = operator === "Exists" || value === undefined ? key : `${key}=${value}`;
  // Only undefined is left out: 0 seconds still shows as " for 0s".
  const time = tolerationSeconds === undefined ? "" : ` for ${tolerationSeconds}s`;

  // Key "not-ready" with "Exists", effect "NoExecute" and 300 seconds gives "not-ready:NoExecute
  // for 300s". Without an effect, filter drops the colon too.
  return [taint ?? "everything", effect].filter(Boolean).join(":") + time;
};

/**
 * Duplicates are removed by their text, so tolerations that read alike share one badge.
 */
const Tolerations = replaceable(podTolerationsInjectionToken, ({ tolerations }) =>
  toBadges([...new Set(tolerations.map(formatToleration))]),
);

/**
 * An empty list gives false, which React draws as nothing, so the replaceable view is not even
 * mounted.
 */
export const toTolerations = (tolerations: readonly Toleration[]) =>
  tolerations.length > 0 && <Tolerations tolerations={tolerations} />;

type Props = DetailsProps<Workload>;

type RollingUpdate = {
  readonly maxUnavailable?: number | string;
  readonly maxSurge?: number | string;
  /** Pods with a lower number stay as they are. */
  readonly partition?: number;
};

/** How pods of an old template make way for those of a new one: "RollingUpdate (25% max surge)" */
export const formatUpdateStrategy = (
  type: string | undefined,
  { maxUnavailable, maxSurge, partition }: RollingUpdate = {},
) => {
  // A limit of 0 is worth telling and is kept, but a partition of 0 holds no pod back and is
  // dropped. So 0 unavailable, "25%" surge and partition 0 give "RollingUpdate (0 max unavailable,
  // 25% max surge)".
  const details = [
    maxUnavailable !== undefined && `${maxUnavailable} max unavailable`,
    maxSurge !== undefined && `${maxSurge} max surge`,
    Boolean(partition) && `from pod ${partition} on`,
  ].filter(Boolean);

  return details.length > 0 ? `${type} (${details.join(", ")})` : type;
};

export const workloadRows = [
  [
    "Selector",
    ({ object }: Props) =>
      toBadges([
        ...object.getSelectors(),
        ...formatExpressions((object.spec.selector as LabelSelector | undefined)?.matchExpressions),
      ]),
  ],
  ["Conditions", ({ object }: Props) => toConditions(object.getConditions())],
  ["Node Selector", ({ object }: Props) => toBadges(object.getNodeSelectors())],
  ["Tolerations", ({ object }: Props) => toTolerations(object.getTolerations())],
] as const;

/**
 * The index answers with an observable value. Reading it with get() inside the observer makes the
 * table render again when the owned pods change.
 */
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

export const templateSection = getTemplateSection((workload: Workload) => workload.getTemplate());
