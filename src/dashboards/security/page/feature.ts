/*
 * Registers the pages, details, stylesheets and export of the security center with the container,
 * and names the features that have to come with it.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import { createResourceTabFeature } from "#workspace/create-resource/page/feature.ts";
import { securityStoresFeature } from "../feature.ts";
import * as exportFindings from "./export-findings.ts";
import * as findingsTable from "./findings-table.tsx";
import * as imageDetails from "./image-details.tsx";
import * as lists from "./lists.tsx";
import * as objectSecurity from "./object-security.tsx";
import * as overviewDetails from "./overview-details.tsx";
import * as severities from "./severities.tsx";
import * as trivyResourceDetails from "./trivy-resource-details.tsx";

/** The security center of each cluster. */
export const securityCenterFeature = getFeature({
  id: "security-center",
  // A module with injectables takes effect through this list, so a new one has to be added here.
  // The charts, the checks list and the drawer parts export plain components, which are imported
  // where they are used and need no registration.
  register: (di) =>
    registerInjectablesFromModules(di, [
      exportFindings,
      findingsTable,
      imageDetails,
      lists,
      objectSecurity,
      overviewDetails,
      severities,
      trivyResourceDetails,
    ]),
  dependencies: [
    createResourceTabFeature,
    clusterStateFeature,
    clusterSettingsFeature,
    kubeResourceViewsFeature,
    securityStoresFeature,
  ],
});
