/*
 * Completes the shared platform features with what main reads from its own process. Each feature
 * depends on its shared counterpart, so registering the one for main is enough.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature, varsFeature } from "../feature.ts";
import * as environmentSubstitutes from "./environment-substitutes.ts";
import * as initialEnvironment from "./initial-environment.ts";
import * as platformFacts from "./platform-facts.ts";
import * as substitutes from "./substitutes.ts";

/** Finds out the platform facts, also for windows. */
export const varsMainFeature = getFeature({
  id: "vars-main",
  // The substitutes are registered along with the real facts, but take effect only when a test
  // runs its utility runnables.
  register: (di) => registerInjectablesFromModules(di, [platformFacts, substitutes]),
  dependencies: [varsFeature],
});

/** Lets the environment begin with that of the process. */
export const environmentVariablesMainFeature = getFeature({
  id: "environment-variables-main",
  register: (di) =>
    registerInjectablesFromModules(di, [environmentSubstitutes, initialEnvironment]),
  dependencies: [environmentVariablesFeature],
});
