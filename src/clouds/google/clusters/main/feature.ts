/*
 * Groups the injectables for Google's clusters into two features that a container can load. The
 * first registers the account, cluster and entity modules, the second the command that prints
 * tokens. The second depends on the first and not the other way round, so cluster discovery can be
 * loaded without the command.
 */
import { cloudKubeconfigsFeature } from "#clouds/accounts/main/feature.ts";
import { gkeEntityFeature } from "#clouds/google/feature.ts";
import { gkeSignInFeature } from "#clouds/google/sign-in/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import * as accounts from "./accounts.ts";
import * as clusters from "./clusters.ts";
import * as entities from "./entities.ts";
import * as tokenCommand from "./token-command.ts";

/** Finds the clusters of the projects that the user has added. */
export const gkeEntitySourceFeature = getFeature({
  id: "gke-entity-source-feature",
  // Whole module namespaces are handed over, so an injectable has to be exported from its module
  // to be registered here.
  register: (di) => registerInjectablesFromModules(di, [accounts, clusters, entities]),
  dependencies: [
    cloudKubeconfigsFeature,
    computedIntervalFeature,
    gkeEntityFeature,
    gkeSignInFeature,
    loggerFeature,
    utilityFeature,
  ],
});

/** Gives kubectl its tokens for these clusters. */
export const gkeCliCommandsFeature = getFeature({
  id: "gke-cli-commands",
  // Kept out of the feature above, since the token command needs the command-line features and
  // discovery does not.
  register: (di) => registerInjectablesFromModules(di, [tokenCommand]),
  dependencies: [
    applicationFeature,
    gkeEntityFeature,
    gkeEntitySourceFeature,
    loggerFeature,
    ostrelCliAgnosticFeature,
    ostrelCliMainFeature,
  ],
});
