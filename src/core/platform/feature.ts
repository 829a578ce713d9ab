import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";

/** Offers the platform facts one by one. The process gives the record that they are read from. */
export const varsFeature = getFeature({
  id: "vars",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
});

export const environmentVariablesFeature = getFeature({
  id: "environment-variables",
  register: () => {},
});
