import { applicationFeature } from "#core/application/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { ostrelCliAgnosticFeature } from "../feature.ts";

/** Runs the commands of the command-line client. */
export const ostrelCliMainFeature = getFeature({
  id: "ostrel-cli-main",
  register: () => {},
  dependencies: [applicationFeature, loggerFeature, ostrelCliAgnosticFeature],
});
