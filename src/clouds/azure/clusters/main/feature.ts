/*
 * Bundles the Azure cluster code into two features, one that finds clusters for the catalog and
 * one that adds the token command. The second depends on the first because the command fetches
 * credentials through an injectable from cluster-credentials.ts, which only the first registers.
 */
import { cloudKubeconfigsFeature } from "#clouds/accounts/main/feature.ts";
import { azureAKSFeature } from "#clouds/azure/feature.ts";
import { azureSsoFeature } from "#clouds/azure/sign-in/feature.ts";
import {
  azureClientCredentialsMainFeature,
  azureSsoMainFeature,
} from "#clouds/azure/sign-in/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import * as clusterCredentials from "./cluster-credentials.ts";
import * as clusters from "./clusters.ts";
import * as entities from "./entities.ts";
import * as listingFailures from "./listing-failures.ts";
import * as reloadSignals from "./reload-signals.ts";
import * as tenants from "./tenants.ts";
import * as tokenCommand from "./token-command.ts";

/** Finds the clusters of the user's organizations. */
export const azureAksEntitySourceFeature = getFeature({
  id: "azure-aks-entity-sources",
  // The entity sources rely on the modules beside them: tenants.ts provides the two listings,
  // reload-signals.ts the signals and listing-failures.ts the noted errors. Leaving one out would
  // break an injection at run time, not at compile time. Module namespaces hold only exports, so
  // an injectable has to be exported to be found here.
  register: (di) =>
    registerInjectablesFromModules(di, [
      clusterCredentials,
      clusters,
      entities,
      listingFailures,
      reloadSignals,
      tenants,
    ]),
  dependencies: [
    azureAKSFeature,
    azureClientCredentialsMainFeature,
    azureSsoMainFeature,
    cloudKubeconfigsFeature,
    computedIntervalFeature,
    fetchFeature,
    loggerFeature,
    utilityFeature,
  ],
});

/** Gives kubectl what it shows to these clusters. */
export const azureAksCliCommandsFeature = getFeature({
  id: "azure-aks-cli-commands",
  // The command is kept out of the feature above, so finding clusters doesn't pull in the
  // command-line features.
  register: (di) => registerInjectablesFromModules(di, [tokenCommand]),
  dependencies: [
    azureAksEntitySourceFeature,
    azureSsoFeature,
    azureSsoMainFeature,
    fetchFeature,
    loggerFeature,
    ostrelCliAgnosticFeature,
    ostrelCliMainFeature,
  ],
});
