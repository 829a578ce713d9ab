/*
 * Registers the two modules behind the installation: one shares the cluster, applies the manifest
 * and checks the outcome, the other downloads the manifest and fills it in. The dependencies
 * supply what these inject, such as the platform's client, fetching with retries and access to the
 * cluster's API, so a new injection there may need another entry here.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { resourceStackFeature } from "#kube/manifests/feature.ts";
import * as install from "./install.ts";
import * as template from "./template.ts";

/** Installs the agent of a space in clusters. */
export const installClusterConnectFeature = getFeature({
  id: "install-cluster-connect",
  register: (di) => registerInjectablesFromModules(di, [install, template]),
  dependencies: [
    fetchFeature,
    internalProxyFeature,
    ostrelPlatformClientRendererFeature,
    ostrelPlatformConfigFeature,
    resourceStackFeature,
    timersFeature,
    varsFeature,
  ],
});
