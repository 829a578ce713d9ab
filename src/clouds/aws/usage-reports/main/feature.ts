/*
 * Bundles the counting of AWS entities into one feature, and names those that it depends on for
 * the application's life cycle, the AWS entities, their aggregation and the telemetry.
 */
import { awsEksEntityFeature } from "#clouds/aws/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
import { telemetryMainFeature } from "#settings/telemetry/main/feature.ts";
import * as counts from "./counts.ts";

/** Tells the makers how many AWS profiles and clusters of theirs the user has. */
export const telemetryForAwsEks = getFeature({
  id: "telemetry-for-aws-eks",
  // Registers both the counts and the tracking that sends them.
  register: (di) => registerInjectablesFromModules(di, [counts]),
  dependencies: [
    applicationFeature,
    awsEksEntityFeature,
    entityAggregatorMainFeature,
    telemetryMainFeature,
  ],
});
