import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** A chart that is to be installed, in which version, and where. */
export type ChartToInstall = {
  readonly name: string;
  readonly repo: string;
  readonly version: string;
  readonly clusterId: string;
};

/** Lets the user install a chart, in a dock. */
export const showInstallChartTabInjectionToken = getInjectionToken2<
  (dockId: string) => (chart: ChartToInstall) => Promise<void>
>({ id: "show-install-chart-tab", cardinality: "one" })();
