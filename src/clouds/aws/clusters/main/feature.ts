/*
 * Bundles the modules of this folder into two features for the container. The first registers what
 * finds clusters, from credentials and regions to entities; the second registers the token command
 * alone. The second depends on the first, so whoever takes the command gets the discovery with it.
 */
import { cloudKubeconfigsFeature } from "#clouds/accounts/main/feature.ts";
import { awsCredentialsFeature } from "#clouds/aws/credentials/main/feature.ts";
import { awsEksEntityFeature } from "#clouds/aws/feature.ts";
import { awsEksUtilsFeature } from "#clouds/aws/files/main/feature.ts";
import { awsSSOFeature } from "#clouds/aws/sign-in/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { computedIntervalFeature } from "#core/timers/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import * as checkCredentials from "./check-credentials.ts";
import * as credentialStatus from "./credential-status.ts";
import * as deniedRegions from "./denied-regions.ts";
import * as entities from "./entities.ts";
import * as listClusters from "./list-clusters.ts";
import * as listRegions from "./list-regions.ts";
import * as profileClusters from "./profile-clusters.ts";
import * as profiles from "./profiles.ts";
import * as renewExpired from "./renew-expired.ts";
import * as revisions from "./revisions.ts";
import * as tokenCommand from "./token-command.ts";

/** Finds the clusters of the user's profiles. */
export const awsEksEntitySourceFeature = getFeature({
  id: "aws-eks-entity-source-feature",
  // Modules are handed over as whole namespaces, so an injectable must be exported from its module
  // to be registered here, and a new module must be added to the list. The plain function in
  // eks-token.ts is called directly and needs no entry.
  register: (di) =>
    registerInjectablesFromModules(di, [
      checkCredentials,
      credentialStatus,
      deniedRegions,
      entities,
      listClusters,
      listRegions,
      profileClusters,
      profiles,
      renewExpired,
      revisions,
    ]),
  dependencies: [
    awsCredentialsFeature,
    awsEksEntityFeature,
    awsEksUtilsFeature,
    awsSSOFeature,
    cloudKubeconfigsFeature,
    computedChannelFeature,
    computedIntervalFeature,
    loggerFeature,
    utilityFeature,
  ],
});

/** Gives kubectl its tokens for these clusters. */
export const awsEksCliCommandsFeature = getFeature({
  id: "aws-eks-cli-commands",
  // The command is kept out of the first feature, so an application that only shows clusters can
  // do without the command-line features listed below.
  register: (di) => registerInjectablesFromModules(di, [tokenCommand]),
  dependencies: [
    applicationFeature,
    awsCredentialsFeature,
    awsEksEntitySourceFeature,
    loggerFeature,
    ostrelCliAgnosticFeature,
    ostrelCliMainFeature,
  ],
});
