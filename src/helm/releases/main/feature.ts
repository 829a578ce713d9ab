/*
 * Brings together the main process's side of releases: changing them and reading values and
 * history through helm, and listing and describing them from what the cluster stores. The shared
 * functions implemented here are declared in the operations feature, which is therefore among the
 * dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { helmChartsMainFeature } from "#helm/charts/main/feature.ts";
import { helmProgramFeature } from "#helm/program/main/feature.ts";
import { kubeUtilitiesFeature } from "#kube/discovery/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { helmReleaseOperationsFeature } from "../feature.ts";
import * as changeReleases from "./change-releases.ts";
import * as listReleases from "./list-releases.ts";
import * as readReleases from "./read-releases.ts";
import * as storedReleases from "./stored-releases.ts";

/** Reads and changes the releases of clusters by helm. */
export const helmReleasesMainFeature = getFeature({
  id: "helm-releases-main",
  // A module must be in this list for its injectables to be registered; importing it is not
  // enough.
  register: (di) =>
    registerInjectablesFromModules(di, [
      changeReleases,
      listReleases,
      readReleases,
      storedReleases,
    ]),
  dependencies: [
    internalProxyFeature,
    kubeUtilitiesFeature,
    helmChartsMainFeature,
    helmProgramFeature,
    helmReleaseOperationsFeature,
    loggerFeature,
  ],
});
