import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** Nothing where nobody measures it. */
type Figure = number | null;

/** What a cluster has and takes now: cores, bytes and numbers of pods. */
export type ClusterUsageSummary = {
  readonly nodeCount: number;
  readonly cpu: Readonly<
    Record<"usage" | "requests" | "limits" | "allocatable" | "capacity", Figure>
  >;
  readonly memory: ClusterUsageSummary["cpu"];
  readonly pods: Readonly<Record<"running" | "allocatable" | "capacity", Figure>>;
  readonly filesystem: Readonly<Record<"usage" | "size", Figure>>;
};

/** For who has to tell of a cluster that no view shows. It fails with what went wrong. */
export const summariseClusterUsageInjectionToken = getInjectionToken2<
  () => (cluster: { readonly clusterId: string }) => Promise<ClusterUsageSummary>
>({ id: "summarise-cluster-usage", cardinality: "one" })();
