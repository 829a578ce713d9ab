import { getServiceInjectionToken } from "#core/container/injection-token.ts";

type ChartOfRepository = {
  readonly repo: string;
  readonly chart: string;
  readonly version: string;
};

/** Gives the arguments by which helm finds a version of a chart. */
export const getChartArgumentsInjectionToken = getServiceInjectionToken<
  (chart: ChartOfRepository) => Promise<readonly string[]>
>("get-helm-chart-arguments");
