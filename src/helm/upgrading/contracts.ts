import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** Where the user has the charts of releases that come from no repository. */
export const helmReleaseChartLocationsInjectionToken = getInjectionToken2<
  (clusterId: string) => {
    readonly recall: (namespace: string, name: string) => Promise<string | undefined>;
    readonly remember: (namespace: string, name: string, location: string) => Promise<void>;
  }
>({ id: "helm-release-chart-locations", cardinality: "one" })();
