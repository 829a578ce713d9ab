import { getFeature } from "#core/container/features/feature.ts";
import { helmChartOperationsFeature } from "./charts/feature.ts";
import { helmReleaseOperationsFeature } from "./releases/feature.ts";
import { helmRepositoryOperationsFeature } from "./repositories/feature.ts";

/** Lets both processes work with charts, releases and repositories. Main runs helm for them. */
export const helmApiFeature = getFeature({
  id: "helm-api",
  register: () => {},
  dependencies: [
    helmChartOperationsFeature,
    helmReleaseOperationsFeature,
    helmRepositoryOperationsFeature,
  ],
});
