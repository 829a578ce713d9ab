/*
 * Bundles the injectables exported by open-store.ts into a feature that builds on the shared token
 * feature and on the window side of the synced stores.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { syncedStoresWindowFeature } from "#storage/configuration-stores/synced-stores/page/feature.ts";
import { ostrelIdFeature } from "../feature.ts";
import * as openStore from "./open-store.ts";

/** Lets a window follow who is signed in. */
export const ostrelIdWindowFeature = getFeature({
  id: "ostrel-id-window",
  register: (di) => registerInjectablesFromModules(di, [openStore]),
  dependencies: [ostrelIdFeature, syncedStoresWindowFeature],
});
