/*
 * Joins the registry code to the main process as one feature, and names the features whose
 * injectables it builds on.
 */
import { awsCredentialsFeature } from "#clouds/aws/credentials/main/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { internalProxyMainFeature } from "#kube/internal-proxy/main/feature.ts";
import { clusterKubeconfigFeature } from "#kube/kubeconfigs/feature.ts";
import { registryFeature } from "../feature.ts";
import * as ecrToken from "./ecr-token.ts";
import * as registries from "./registries.ts";

/** Asks the registries of images what windows want to know. */
export const registryMainFeature = getFeature({
  id: "registry-main",
  // Whole modules are handed over, not single injectables, so an injectable in a further module is
  // registered only once that module is added to this list.
  register: (di) => registerInjectablesFromModules(di, [ecrToken, registries]),
  dependencies: [
    clusterKubeconfigFeature,
    clusterSourceFeature,
    internalProxyMainFeature,
    awsCredentialsFeature,
    registryFeature,
    fetchMainFeature,
  ],
});
