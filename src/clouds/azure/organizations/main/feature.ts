import { azureAksEntitySourceFeature } from "#clouds/azure/clusters/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as add from "./add.ts";
import * as commandLineFolder from "./command-line-folder.ts";
import * as remove from "./remove.ts";
import * as rename from "./rename.ts";

/** Changes the user's organizations of Azure. */
export const azureAKSMainFeature = getFeature({
  id: "azure-aks-main-feature",
  register: (di) => registerInjectablesFromModules(di, [add, commandLineFolder, remove, rename]),
  dependencies: [azureAksEntitySourceFeature, fsFeature, tellingTelemetryFeature],
});
