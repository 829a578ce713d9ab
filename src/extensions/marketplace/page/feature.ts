/*
 * Puts the marketplace together as one feature of the container. Modules are imported as whole
 * namespaces and handed over in one list, so the views, the state and the actions reach each other
 * through injection and not through this module. The features under `dependencies` supply what
 * those modules inject from elsewhere, such as the registry, the package files and governance. The
 * feature from the parent directory is among them, so what it registers stays separate from what
 * is registered here.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { extensionGovernanceFeature } from "#extensions/governance/page/feature.ts";
import { extensionFilesWindowFeature } from "#extensions/package-files/page/feature.ts";
import { packageRegistryFeature } from "#extensions/registry/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { urlRouterRendererFeature } from "#shell/url-router/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import { publicExtensionVersionsFeature } from "../feature.ts";
import * as actionButtons from "./action-buttons.tsx";
import * as actions from "./actions.ts";
import * as automaticUpdates from "./automatic-updates.tsx";
import * as browseTab from "./browse-tab.tsx";
import * as card from "./card.tsx";
import * as cloneButton from "./clone-button.tsx";
import * as confirming from "./confirming.tsx";
import * as details from "./details.tsx";
import * as downloading from "./downloading.ts";
import * as downloads from "./downloads.tsx";
import * as enforcing from "./enforcing.ts";
import * as files from "./files.ts";
import * as filters from "./filters.ts";
import * as forOtherViews from "./for-other-views.ts";
import * as installedList from "./installed-list.ts";
import * as installedState from "./installed-state.ts";
import * as installing from "./installing.ts";
import * as installingEverywhere from "./installing-everywhere.ts";
import * as listing from "./listing.tsx";
import * as loadAtStart from "./load-at-start.ts";
import * as menu from "./menu.tsx";
import * as openingDetails from "./opening-details.ts";
import * as ownVersions from "./own-versions.ts";
import * as publishLocal from "./publish-local.tsx";
import * as reserving from "./reserving.ts";
import * as search from "./search.ts";
import * as store from "./store.ts";
import * as telemetry from "./telemetry.ts";
import * as turningOn from "./turning-on.ts";
import * as uninstalling from "./uninstalling.ts";
import * as updateDecision from "./update-decision.ts";
import * as updateNotice from "./update-notice.tsx";
import * as updates from "./updates.ts";
import * as updating from "./updating.ts";
import * as versionsTable from "./versions-table.tsx";

/** Finds extensions in the registry, and installs, updates and uninstalls them. */
export const marketplaceFeature = getFeature({
  id: "marketplace",
  // An import alone registers nothing: a module takes part only when its namespace is in this list
  // too, so a new module with injectables needs both lines. Namespaces are passed whole, including
  // plain exports such as the comparators of `filters.ts`, which sit beside the injectables. A
  // module that exports just a component, as `facts.tsx` does, needs no entry. When a listed
  // module starts to inject something from another feature, that feature belongs in the
  // dependencies below.
  register: (di) =>
    registerInjectablesFromModules(di, [
      actionButtons,
      actions,
      automaticUpdates,
      browseTab,
      card,
      cloneButton,
      confirming,
      details,
      downloading,
      downloads,
      enforcing,
      files,
      filters,
      forOtherViews,
      installedList,
      installedState,
      installing,
      installingEverywhere,
      listing,
      loadAtStart,
      menu,
      openingDetails,
      ownVersions,
      publishLocal,
      reserving,
      search,
      store,
      telemetry,
      turningOn,
      uninstalling,
      updateDecision,
      updateNotice,
      updates,
      updating,
      versionsTable,
    ]),
  dependencies: [
    dynamicFeaturesFeature,
    environmentVariablesFeature,
    extensionFilesWindowFeature,
    extensionGovernanceFeature,
    fetchWindowFeature,
    mainViewSplitScreenFeature,
    ostrelPlatformConfigFeature,
    packageRegistryFeature,
    persistedStateFeature,
    preferencesFeature,
    publicExtensionVersionsFeature,
    urlRouterRendererFeature,
  ],
});
