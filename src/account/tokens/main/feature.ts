import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { syncedStoresMainFeature } from "#storage/configuration-stores/synced-stores/main/feature.ts";
import { ostrelIdFeature } from "../feature.ts";
import * as openStore from "./open-store.ts";

/** Keeps the tokens of the signed-in user. */
export const ostrelIdMainFeature = getFeature({
  id: "ostrel-id-main",
  register: (di) => registerInjectablesFromModules(di, [openStore]),
  dependencies: [ostrelIdFeature, syncedStoresMainFeature],
});
