import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as state from "./state.ts";

/** The records of those who have signed in to Azure, for main and windows. */
export const azureSsoFeature = getFeature({
  id: "azure-sso",
  register: (di) => registerInjectablesFromModules(di, [state]),
  dependencies: [persistedStateFeature],
});
