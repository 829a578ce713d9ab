/*
 * Groups the modules for local extensions into two features, one that works without any page and
 * one that adds the pages, dialogs and records. The second depends on the first, so registering it
 * brings in both. Modules are passed as whole namespaces, so an injectable is registered by being
 * exported from a module in one of the lists.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { extensionGovernanceFeature } from "#extensions/governance/page/feature.ts";
import { extensionFilesWindowFeature } from "#extensions/package-files/page/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as asking from "./asking.tsx";
import * as contracts from "./contracts.ts";
import * as details from "./details.tsx";
import * as listing from "./listing.ts";
import * as loadAtStart from "./load-at-start.ts";
import * as policy from "./policy.ts";
import * as preferencesPage from "./preferences-page.tsx";
import * as records from "./records.ts";
import * as store from "./store.ts";
import * as twins from "./twins.ts";

/** Keeps the extensions that were installed from this computer, and loads them in every window. */
export const installedExtensionsFeature = getFeature({
  id: "installed-extensions",
  // The search for twins belongs here, and the dialogs of the other feature inject it from here.
  // Each module stands in only one of the two lists.
  register: (di) => registerInjectablesFromModules(di, [loadAtStart, store, twins]),
  dependencies: [dynamicFeaturesFeature, persistedStateFeature],
});

/** Shows these extensions, and what can be done with them. */
export const dynamicFeaturesPreferencesFeature = getFeature({
  id: "dynamic-features-preferences",
  // A new module of this folder has to be added to a list, as importing it alone registers
  // nothing. The contracts are listed because they hold the injectable that counts actions, which
  // in turn needs the telemetry feature below.
  register: (di) =>
    registerInjectablesFromModules(di, [
      asking,
      details,
      listing,
      policy,
      preferencesPage,
      records,
      contracts,
    ]),
  dependencies: [
    extensionFilesWindowFeature,
    extensionGovernanceFeature,
    installedExtensionsFeature,
    mainViewSplitScreenFeature,
    preferencesFeature,
    tellingTelemetryFeature,
  ],
});
