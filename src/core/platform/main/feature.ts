import { getFeature } from "#core/container/features/feature.ts";
import { environmentVariablesFeature, varsFeature } from "../feature.ts";

/** Finds out the platform facts. */
export const varsMainFeature = getFeature({
  id: "vars-main",
  register: () => {},
  dependencies: [varsFeature],
});

export const environmentVariablesMainFeature = getFeature({
  id: "environment-variables-main",
  register: () => {},
  dependencies: [environmentVariablesFeature],
});
