/*
 * Registers the injectables of the modules for assuming roles, finding credentials and keeping
 * them, and names the features that they draw on: the AWS files, logging, the proxy agent and
 * persisted state.
 */
import { awsEksUtilsFeature } from "#clouds/aws/files/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as assumeRole from "./assume-role.ts";
import * as findCredentials from "./find-credentials.ts";
import * as keptCredentials from "./kept-credentials.ts";

/** Finds the credentials of the user's profiles, and keeps those that last for some hours. */
export const awsCredentialsFeature = getFeature({
  id: "aws-credentials",
  // A new module in this folder has to join this list, or its tokens stay without an
  // implementation.
  register: (di) =>
    registerInjectablesFromModules(di, [assumeRole, findCredentials, keptCredentials]),
  dependencies: [awsEksUtilsFeature, loggerFeature, pacProxyAgentFeature, persistedStateFeature],
});
