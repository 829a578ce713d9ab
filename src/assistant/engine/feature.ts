/*
 * Joins the modules for answering, for profiles and for checking parameters against a JSON schema
 * into one feature. The features it depends on cover fetching, logging and utilities.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import * as callAgent from "./call-agent.ts";
import * as profiles from "./profiles.ts";
import * as validateJsonSchema from "./validate-json-schema.ts";

/** Lets models answer conversations, with the skills that features offer them. */
export const aiEngineFeature = getFeature({
  id: "ai-engine",
  // Modules are handed over whole, so an injectable has to be exported from one of them to be
  // registered.
  register: (di) => registerInjectablesFromModules(di, [callAgent, profiles, validateJsonSchema]),
  dependencies: [fetchFeature, loggerFeature, utilityFeature],
});
