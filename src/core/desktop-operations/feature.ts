/*
 * Offers main's desktop operations as one feature, which brings logging along as a dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { operationsOfMain } from "./operations.ts";

export const electronFeature = getFeature({
  id: "electron",
  register: (di) => di.register(operationsOfMain),
  dependencies: [loggerFeature],
});
