/*
 * Declares the chart operations by shared ids, so that a caller in one process reaches the
 * implementation in main. Lists cross over as unknown entries and become charts only on the side
 * of the caller, where each is checked. The readme, the values and the local chart need no such
 * step, so their tokens are bound to the shared functions directly.
 */
import { provide } from "#core/container/injectable.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  HelmChart,
  readLocalHelmChartInjectionToken,
  requestHelmChartReadmeInjectionToken,
  requestHelmChartsInjectionToken,
  requestHelmChartValuesInjectionToken,
  requestHelmChartVersionsInjectionToken,
  resolveHelmReleaseRepoInjectionToken,
} from "./contracts.ts";

// What both processes have of the work with charts. Main does it.

type Entries = Promise<readonly unknown[]>;

/**
 * The entries are typed as unknown on purpose: a caller has to pass them through `toCharts` before
 * using them as charts.
 */
export const listChartsInjectable = getSharedFunction<() => Entries>("list-helm-charts");

export const listChartVersionsInjectable = getSharedFunction<
  (repository: string, name: string) => Entries
>("list-helm-chart-versions");

/** What is no chart is told to the log. */
const toCharts = (entries: readonly unknown[]) =>
  entries.map((entry) => HelmChart.create(entry, { onError: "log" })).filter(isDefined);

export const requestHelmChartsInjectable = provide(requestHelmChartsInjectionToken, (di) => {
  const listCharts = di.inject(listChartsInjectable);

  // An entry that is no chart is left out instead of failing the list, so three entries with one
  // malformed give two charts.
  return async () => toCharts(await listCharts());
});

export const requestHelmChartVersionsInjectable = provide(
  requestHelmChartVersionsInjectionToken,
  (di) => {
    const listVersions = di.inject(listChartVersionsInjectable);

    return async (repository, name) => toCharts(await listVersions(repository, name));
  },
);

/**
 * The outcome comes as a `Result`, so a repository that can't be found is a value to handle and
 * not only a rejection.
 */
export const findRepositoryOfChartInjectable = getSharedFunction<
  (
    chart: Readonly<Record<"name" | "version" | "appVersion", string>>,
    signal: AbortSignal,
  ) => Promise<Result<string, Error>>
>("find-repository-of-helm-chart");

export const resolveHelmReleaseRepoInjectable = provide(
  resolveHelmReleaseRepoInjectionToken,
  (di) => {
    const findRepository = di.inject(findRepositoryOfChartInjectable);

    // A release is an object with methods, so just the three texts needed for the search are taken
    // from it. The signal goes along for the caller to give up the search.
    return (release, signal) =>
      findRepository(
        { name: release.getChart(), version: release.getVersion(), appVersion: release.appVersion },
        signal,
      );
  },
);

export const requestHelmChartReadmeInjectable = getSharedFunction(
  "request-helm-chart-readme",
  requestHelmChartReadmeInjectionToken,
);

export const requestHelmChartValuesInjectable = getSharedFunction(
  "request-helm-chart-values",
  requestHelmChartValuesInjectionToken,
);

export const readLocalHelmChartInjectable = getSharedFunction(
  "read-local-helm-chart",
  readLocalHelmChartInjectionToken,
);
