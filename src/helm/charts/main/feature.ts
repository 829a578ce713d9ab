/*
 * Puts together reading indexes, managing charts and finding the repository of a chart. The
 * modules implement operations that `helmChartOperationsFeature` declares, and rely on the
 * features for helm, its repositories and the log, which are therefore dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { helmProgramFeature } from "#helm/program/main/feature.ts";
import { helmRepositoriesMainFeature } from "#helm/repositories/main/feature.ts";
import { helmChartOperationsFeature } from "../feature.ts";
import * as chartManager from "./chart-manager.ts";
import * as findRepository from "./find-repository.ts";
import * as readCharts from "./read-charts.ts";
import * as readIndex from "./read-index.ts";

/** Reads the charts of all repositories. */
export const helmChartsMainFeature = getFeature({
  id: "helm-charts-main",
  // An injectable in a module that isn't listed here stays unregistered.
  register: (di) =>
    registerInjectablesFromModules(di, [chartManager, findRepository, readCharts, readIndex]),
  dependencies: [
    helmChartOperationsFeature,
    helmProgramFeature,
    helmRepositoriesMainFeature,
    loggerFeature,
  ],
});
