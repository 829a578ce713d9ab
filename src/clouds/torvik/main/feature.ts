/*
 * Bundles the injectables of this folder's modules into one feature and names the features they
 * build on, so that whoever registers it gets the sign-in, the kubeconfigs and the entities
 * together.
 */
import { cloudKubeconfigsFeature } from "#clouds/accounts/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { certificatesMainFeature } from "#storage/certificates/main/feature.ts";
import { torvikFeature } from "../feature.ts";
import * as certificates from "./certificates.ts";
import * as clusters from "./clusters.ts";
import * as engine from "./engine.ts";
import * as entities from "./entities.ts";
import * as kubeconfigs from "./kubeconfigs.ts";

/** Signs users in to Torvik engines, whose clusters it adds. */
export const torvikMainFeature = getFeature({
  id: "torvik-main-feature",
  // Whole modules are handed over, so only what they export can be registered. A new module must
  // be added to this list.
  register: (di) =>
    registerInjectablesFromModules(di, [certificates, clusters, engine, entities, kubeconfigs]),
  dependencies: [
    certificatesMainFeature,
    cloudKubeconfigsFeature,
    loggerFeature,
    pacProxyAgentFeature,
    torvikFeature,
    utilityFeature,
  ],
});
