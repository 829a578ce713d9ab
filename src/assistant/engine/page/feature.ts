/*
 * Adds token counting by a worker to the engine's feature, for use in a window, where fetching
 * comes from the window's own feature.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { aiEngineFeature } from "../feature.ts";
import * as countTokens from "./count-tokens.ts";

export const aiEngineFeatureForPage = getFeature({
  id: "ai-engine-for-page",
  register: (di) => registerInjectablesFromModules(di, [countTokens]),
  dependencies: [aiEngineFeature, fetchWindowFeature],
});
