/*
 * Bundles the encryption item of the status bar into a feature, together with the features it
 * depends on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { statusBarFeature } from "#workspace/status-bar/page/feature.ts";
import * as encryptionStatus from "./encryption-status.tsx";

/** Tells in the status bar how a shared cluster is reached. */
export const clusterConnectStatusFeature = getFeature({
  id: "cluster-connect-status-feature",
  // The whole module is handed over, so an injectable that is newly exported there is registered
  // without a change here.
  register: (di) => registerInjectablesFromModules(di, [encryptionStatus]),
  dependencies: [
    elementComponentFeature,
    kubernetesResourcesFeature,
    mainViewSplitScreenFeature,
    ostrelSpacesFeature,
    statusBarFeature,
  ],
});
