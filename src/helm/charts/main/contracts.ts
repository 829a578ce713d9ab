import { getInjectionToken2 } from "#core/container/injection-token.ts";

export type ChartOfRepository = {
  readonly repo: string;
  readonly chart: string;
  readonly version: string;
};

/** Gives the arguments by which helm finds a version of a chart. */
export const getChartArgumentsInjectionToken = getInjectionToken2<
  () => (chart: ChartOfRepository) => Promise<readonly string[]>
>({ id: "get-helm-chart-arguments", cardinality: "one" })();
