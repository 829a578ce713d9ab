/*
 * Brings the side of the registry that runs in main: the client, the documents with their
 * archives, and the search. They use the proxies, the environment and the shared functions, so
 * those features are dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { packageRegistryFeature } from "../feature.ts";
import * as client from "./client.ts";
import * as documents from "./documents.ts";
import * as search from "./search.ts";

/** Asks the registry of packages. */
export const packageRegistryMainFeature = getFeature({
  id: "package-registry-main",
  // `./contracts.ts` isn't among these, as it holds tokens and a helper but no injectable.
  register: (di) => registerInjectablesFromModules(di, [client, documents, search]),
  dependencies: [
    environmentVariablesMainFeature,
    packageRegistryFeature,
    pacProxyAgentFeature,
    sharedFunctionsMainFeature,
  ],
});
