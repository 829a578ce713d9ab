/*
 * Brings together the modules for kubeconfigs, for the share proxy and for the command that gives
 * out tokens. They depend on each other at run time: a kubeconfig leads its client to the port of
 * the proxy and names a command of the app's own command line as the source of the token. Hence
 * the features of the command line are among the dependencies, beside those for paths, files and
 * logs.
 */
import { ostrelPlatformClientMainFeature } from "#account/platform/main/feature.ts";
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as kubeconfigs from "./kubeconfigs.ts";
import * as shareProxy from "./share-proxy.ts";
import * as tokenCommand from "./token-command.ts";

/** Leads programs of this machine to clusters that others share. */
export const shareProxyFeature = getFeature({
  id: "share-proxy",
  register: (di) => registerInjectablesFromModules(di, [kubeconfigs, shareProxy, tokenCommand]),
  dependencies: [
    appPathsFeature,
    applicationFeature,
    fetchFeature,
    fsFeature,
    loggerFeature,
    ostrelCliAgnosticFeature,
    ostrelCliMainFeature,
    ostrelPlatformClientMainFeature,
    pacProxyAgentFeature,
    timersFeature,
    utilityFeature,
  ],
});
