/*
 * Puts together the palette's own injectables and the features that they build on. Starting this
 * feature brings the dependencies along, so a module that begins to inject something from another
 * feature needs that feature in the list.
 */
import { clusterViewsFeature } from "#catalog/clusters/page/feature.ts";
import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as entries from "./entries.ts";
import * as palette from "./palette.tsx";
import * as places from "./places.ts";
import * as selectCluster from "./select-cluster.tsx";

/** Lets users do things by typing their names. */
export const commandPaletteFeature = getFeature({
  id: "command-palette",
  // Each module is passed as a namespace, which holds just its exports, so an injectable that is
  // not exported is not registered. A new file has to be imported and added to this array.
  register: (di) => registerInjectablesFromModules(di, [entries, palette, places, selectCluster]),
  dependencies: [
    clusterViewsFeature,
    keyboardMouseShortcutsFeature,
    loggerFeature,
    messagingFeature,
    modalFeature,
    navigatorFeature,
    persistedStateFeature,
    preferencesFeature,
    selectFeature,
    tellingTelemetryFeature,
  ],
});
