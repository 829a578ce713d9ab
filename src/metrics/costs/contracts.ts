import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { type AnyToken, getInjectionToken2 } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { Result } from "#core/utilities/results/result.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";

// What a cluster costs, as whoever knows it tells: a tool in the cluster, or an estimate of ours

export const costWindows = ["24h", "7d", "30d"] as const;
export type CostWindow = (typeof costWindows)[number];

export const trendStepForWindow = { "24h": "1h", "7d": "1d", "30d": "1d" } as const;
export type TrendStep = (typeof trendStepForWindow)[CostWindow];

/** Stands for what is paid for and used by nobody. */
export const idleNamespaceName = "__idle__";

/** Usage in parts of what was requested. Nothing where nothing was. */
type Efficiency = number | undefined;

export type NamespaceCost = {
  readonly namespace: string;
  readonly cpuCost: number;
  readonly ramCost: number;
  readonly pvCost: number;
  readonly networkCost: number;
  readonly totalCost: number;
  readonly efficiency?: Efficiency;
  readonly cpuEfficiency?: Efficiency;
  readonly ramEfficiency?: Efficiency;
  readonly isIdle?: boolean;
};

export type CostAllocation = {
  readonly window: CostWindow;
  /** "USD" */
  readonly currency: string;
  readonly totalCost: number;
  /** The costliest first, with what is idle among them. */
  readonly namespaces: readonly NamespaceCost[];
  readonly efficiency?: { readonly cpu: Efficiency; readonly ram: Efficiency } | undefined;
};

export type CostTrend = {
  readonly window: CostWindow;
  readonly step: TrendStep;
  readonly buckets: readonly {
    /** In milliseconds since the epoch. */
    readonly startedAt: number;
    readonly costByNamespace: Readonly<Record<string, number>>;
  }[];
};

type CostProviderDeclaration = {
  readonly id: string;
  readonly displayName: string;
  /** Of several that have data, the lowest serves. */
  readonly orderNumber: number;
  readonly figures:
    | { readonly kind: "measured" }
    | { readonly kind: "estimated"; readonly qualifier: string; readonly explanation: string };
  /** For what the user has to tell the address of. */
  readonly address?: { readonly label: string; readonly placeholder: string };
};

type CostProviderBehaviour = {
  /** Gives what the others want to be called with, and nothing where there is no data. */
  readonly detect: () => Promise<Result<string | undefined, Error>>;
  readonly fetchAllocation: (
    handle: string,
    window: CostWindow,
  ) => Promise<Result<CostAllocation, Error>>;
  readonly fetchTrend: (handle: string, window: CostWindow) => Promise<Result<CostTrend, Error>>;
};

export type CostProvider = CostProviderDeclaration & CostProviderBehaviour;

export const costProviderInjectionToken = getInjectionToken2<(clusterId: string) => CostProvider>({
  id: "cost-provider",
  cardinality: "zero-or-many",
})();

export const getCostProviderInjectableBunch = ({
  behaviour,
  ...declaration
}: CostProviderDeclaration & {
  readonly behaviour: Instantiable<(clusterId: string) => CostProviderBehaviour>;
}) => {
  const id = `cost-provider-${declaration.id}`;
  const behaviourInjectable = getInjectableForInstantiable(`${id}-behaviour`, behaviour);

  return getInjectableBunch({
    behaviour: behaviourInjectable,
    provider: getInjectable2<
      (clusterId: string) => CostProvider,
      (clusterId: string) => CostProvider,
      readonly AnyToken[]
    >({
      id,
      injectionToken: costProviderInjectionToken,
      instantiate: (di) => {
        const getBehaviour = di.inject(behaviourInjectable);

        return (clusterId) => ({ ...declaration, ...getBehaviour(clusterId) });
      },
    }),
  });
};

export const costDashboardNavigationTargetKind = getNavigationTargetKind<{
  readonly clusterId: string;
}>()("cost-dashboard");

export const navigateToCostDashboardInjectionToken = navigateToInjectionToken.for(
  costDashboardNavigationTargetKind,
);

/** The path of the page. */
export const costMonitoringPath = "/cost-monitoring";
