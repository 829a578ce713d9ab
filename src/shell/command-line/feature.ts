import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";

/** Where the command-line client is, and where it finds the application. */
export const ostrelCliAgnosticFeature = getFeature({
  id: "ostrel-cli-agnostic",
  register: () => {},
  dependencies: [utilityFeature, varsFeature],
});
