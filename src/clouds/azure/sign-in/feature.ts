import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as state from "./state.ts";

/** What main and windows know of those who have signed in to Azure. */
export const azureSsoFeature = getFeature({
  id: "azure-sso",
  register: (di) => registerInjectablesFromModules(di, [state]),
  dependencies: [persistedStateFeature],
});
