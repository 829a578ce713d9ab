import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as environmentVariables from "./environment-variables.ts";
import * as facts from "./facts.ts";
import * as substitutes from "./substitutes.ts";

/** Offers the platform facts one by one. Each process gets the record of them in its own way. */
export const varsFeature = getFeature({
  id: "vars",
  register: (di) => registerInjectablesFromModules(di, [contracts, facts, substitutes]),
});

export const environmentVariablesFeature = getFeature({
  id: "environment-variables",
  register: (di) => registerInjectablesFromModules(di, [environmentVariables]),
});
