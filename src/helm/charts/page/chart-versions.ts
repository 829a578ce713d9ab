/*
 * Holds which version of a chart is looked at, and loads what depends on it. The list of versions
 * is requested for a repository and chart name; the choice falls back to the first of that list;
 * the readme follows the choice. Everything but the readme of a specific version is keyed by
 * repository and name, so all users of one chart see the same choice.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Loadable, loaded, loading } from "#core/utilities/reactive/loadable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  type HelmChart,
  requestHelmChartReadmeInjectionToken,
  requestHelmChartVersionsInjectionToken,
} from "../contracts.ts";

export type BasicHelmChart = { readonly repo: string; readonly name: string };

/**
 * The fields are compared one by one, so callers may pass a new object each time and still get the
 * same instance.
 */
export const basicHelmChartLifecycle = getKeyedSingletonLifecycleForObject<BasicHelmChart>()(
  "repo",
  "name",
)();

export const versionsOfSelectedHelmChartInjectable = getInjectable({
  id: "versions-of-selected-helm-chart",
  lifecycle: basicHelmChartLifecycle,
  instantiate: (di, { repo, name }: BasicHelmChart) => {
    const requestVersions = di.inject(requestHelmChartVersionsInjectionToken);

    // The list is empty until the first answer. During a later update the former versions stay, so
    // the selector doesn't go blank.
    return asyncComputed<readonly HelmChart[]>({
      getValueFromObservedPromise: () => requestVersions(repo, name),
      valueWhenPending: [],
      betweenUpdates: "show-latest-value",
    }).value;
  },
});

/** The version of a chart that its details show: the latest, until the user chooses another one. */
export const helmChartVersionChoiceInjectable = getInjectable({
  id: "helm-chart-version-choice",
  lifecycle: basicHelmChartLifecycle,
  instantiate: (di, chart: BasicHelmChart) => {
    const versions = di.inject(versionsOfSelectedHelmChartInjectable, chart);
    // The box keeps the reference to the chart as it is, since only replacing it has to be
    // observed.
    const choice = observable.box<HelmChart | undefined>(undefined, { deep: false });

    // The first version counts as the latest, so this relies on the order in which the versions
    // are delivered. With 1.3.0 and 1.2.0 listed and nothing chosen, the value is 1.3.0.
    return {
      value: computed(() => choice.get() ?? versions.get()[0]),
      options: computed(() =>
        versions.get().map((version) => ({ label: version.getVersion(), value: version })),
      ),
      // A cleared selector passes null, which empties the choice and brings back the latest
      // version.
      onChange: (option: { readonly value: HelmChart } | null) =>
        runInAction(() => choice.set(option?.value)),
    };
  },
});

type ChartVersion = BasicHelmChart & { readonly version: string };

export const readmeOfSpecificHelmChartVersionInjectable = getInjectable({
  id: "readme-of-specific-helm-chart-version",
  lifecycle: getKeyedSingletonLifecycleForObject<ChartVersion>()("repo", "name", "version")(),
  instantiate: (di, { repo, name, version }: ChartVersion) => {
    const requestReadme = di.inject(requestHelmChartReadmeInjectionToken);

    return asyncComputed<Loadable<Result<string, string>>>({
      // A failure is caught and returned as a loaded value, with its message as the error. That
      // way the panel leaves its spinner and can show what went wrong.
      getValueFromObservedPromise: async () => {
        try {
          return loaded(result.ok(await requestReadme(repo, name, version)));
        } catch (error) {
          return loaded(result.error(formatUnknownError(error)));
        }
      },
      valueWhenPending: loading(),
    }).value;
  },
});

export const readmeOfSelectedHelmChartInjectable = getInjectable({
  id: "readme-of-selected-helm-chart",
  lifecycle: basicHelmChartLifecycle,
  instantiate: (di, chart: BasicHelmChart) => {
    const choice = di.inject(helmChartVersionChoiceInjectable, chart);

    // The injection happens inside the computed because the key contains the version: choosing
    // 1.2.0 instead of 1.3.0 switches to another instance with its own request. Before any version
    // is known, there is nothing to request and the state is loading.
    return computed((): Loadable<Result<string, string>> => {
      const version = choice.value.get()?.getVersion();

      return version === undefined
        ? loading()
        : di.inject(readmeOfSpecificHelmChartVersionInjectable, { ...chart, version }).get();
    });
  },
});
