/*
 * Registers the injectables for finding, checking, downloading and running kubectl in the main
 * process, and names the features they draw on.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { execMainFeature } from "#storage/child-processes/main/feature.ts";
import { kubectlFeature } from "../feature.ts";
import * as checkIntegrity from "./check-integrity.ts";
import * as download from "./download.ts";
import * as findKubectl from "./find-kubectl.ts";
import * as runKubectl from "./run-kubectl.ts";

/** Finds, downloads and runs kubectl, for windows too. */
export const kubectlMainFeature = getFeature({
  id: "kubectl-main",
  // An injectable can be resolved only if its module is in this list. The map in releases.ts is a
  // plain value that find-kubectl.ts imports directly, so it needs no place here.
  register: (di) =>
    registerInjectablesFromModules(di, [checkIntegrity, download, findKubectl, runKubectl]),
  dependencies: [
    appPathsFeature,
    execMainFeature,
    fetchMainFeature,
    kubectlFeature,
    loggerFeature,
    userPreferencesFeature,
    utilityFeature,
  ],
});
