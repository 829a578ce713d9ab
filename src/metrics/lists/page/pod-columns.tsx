/*
 * Builds a CPU and a memory column for each of the pod lists named by the tokens below. A column
 * injects the latest pod usage of its cluster once and looks pods up in it when cells are drawn or
 * sorted. Cells show formatted text, while raw content and sorting get the bare number.
 */
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { bytesToUnits, formatCores } from "#core/utilities/texts/quantities.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import {
  applicationPodDetailsListColumnInjectionToken,
  deploymentPodDetailsListColumnInjectionToken,
  nodePodDetailsListColumnInjectionToken,
  sharedPodDetailsListColumnInjectionToken,
} from "#resources/details/items/contracts.ts";
import { podListColumnInjectionToken } from "#resources/kinds/page/pod/pod-list.tsx";
import { kubeListScopeLifecycle } from "#resources/lists/page/kube-lists.ts";
import { latestPodUsageInjectable } from "./latest-pod-usage.ts";

/**
 * Calls `read` while the observer renders, so the reactive values behind it are tracked by this
 * small cell, which redraws when they change.
 */
const Usage = observer(({ read }: { readonly read: () => string }) => read());

const columns = [
  { id: "cpu", header: "CPU", orderNumber: 51, format: formatCores },
  { id: "memory", header: "Memory", orderNumber: 52, format: bytesToUnits },
] as const;

const listTokens = [
  podListColumnInjectionToken,
  applicationPodDetailsListColumnInjectionToken,
  deploymentPodDetailsListColumnInjectionToken,
  nodePodDetailsListColumnInjectionToken,
  sharedPodDetailsListColumnInjectionToken,
];

/**
 * The id of the token is part of each injectable's id, because the same two columns are made for
 * several lists and would otherwise share their ids.
 */
const getUsageColumns = (injectionToken: (typeof listTokens)[number]) =>
  columns.map(({ id, format, ...column }) =>
    getInjectable({
      id: `${id}-usage-for(${injectionToken.id})`,
      injectionToken,
      lifecycle: kubeListScopeLifecycle,
      instantiate: (di, { clusterId }) => {
        const getUsage = di.inject(latestPodUsageInjectable, clusterId);
        const read = (pod: Pod) => getUsage(id, pod);

        const write = (pod: Pod) => {
          const value = read(pod);

          // Compared with undefined on purpose: a measured 0 is still formatted, and only a
          // missing figure leaves the cell blank.
          return value === undefined ? "" : format(value);
        };

        return {
          ...column,
          id,
          size: 80,
          content: (pod: Pod) => <Usage read={() => write(pod)} />,
          rawContent: read,
          sortingCallback: read,
        };
      },
    }),
  );

/** In the list of pods, and in those in the details of other objects. */
export const podUsageColumns = getInjectableBunch(listTokens.flatMap(getUsageColumns));
