/*
 * Registers the operations on charts without implementing them, so that either process can depend
 * on this feature alone.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as operations from "./operations.ts";

/** Lets both processes read charts. */
export const helmChartOperationsFeature = getFeature({
  id: "helm-chart-operations",
  register: (di) => registerInjectablesFromModules(di, [operations]),
});
