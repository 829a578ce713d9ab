/*
 * Gathers what one tab of pod logs needs and keeps it until the tab closes. The persisted boxes of
 * a tab hold what it is about and which sources are selected; once both are loaded, the pods are
 * looked up, the sources are worked out from pods and selection, and a reading of their logs
 * starts. Lines, search, formatting and the text for an empty view are all derived from the
 * current reading, which sits in a box because a new selection replaces it. The display options
 * are shared by all tabs and persisted apart from them.
 */
import { comparer, computed, observable, reaction, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { convertToTimeZoneInjectionToken } from "#core/time-utilities/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { localeTimezoneInjectable } from "#settings/user-preferences/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDockViewTabLifespanPersistedInjectionToken,
} from "#workspace/dock/contracts.ts";
import { type LogLine, type LogsTab, podLogsDockTabType } from "../contracts.ts";
import { createTimeFormat, type LineFormat } from "../format-line.ts";
import { createLogSearch } from "./log-search.ts";
import { allSources, createLogSources, type SelectedSources } from "./log-sources.ts";
import { getPodsOfTabInjectable } from "./pods-of-tab.ts";
import { readLogsInjectable } from "./read-logs.ts";

/** How the user wants logs to be shown, in all tabs. */
export const logOptionsInjectable = make("log-options", (di) => {
  const getPersisted = di.inject(getPersistedInjectionToken);
  const getOption = (name: string, initial: boolean) => {
    const { reactive } = getPersisted(["pod-logs", name], observable.box(initial, { deep: false }));

    return {
      // Until the persisted box has loaded there is nothing to read, so the initial value stands
      // in for it.
      get: () => reactive.current()?.get() ?? initial,
      toggle: () =>
        runInAction(() => {
          // A toggle before the box has loaded does nothing, as there is no value yet to turn
          // round.
          const box = reactive.current();
          box?.set(!box.get());
        }),
    };
  };

  return {
    showsTimestamps: getOption("shows-timestamps", false),
    wrapsLines: getOption("wraps-lines", true),
  };
});

/** The data that a new tab is opened with. */
export const persistedLogsTab = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "persisted-logs-tab",
  tabType: podLogsDockTabType,
  instantiate: (di, tab) => {
    const getPersisted = di.inject(getDockViewTabLifespanPersistedInjectionToken);

    return {
      staticData: getPersisted(
        tab,
        "logs",
        observable.box<LogsTab | undefined>(undefined, { deep: false }),
      ),
      selected: getPersisted(
        tab,
        "selected-sources",
        observable.box<SelectedSources>(allSources, { deep: false }),
      ),
    };
  },
});

/** All that a tab with logs works with. It is there once it is known what the tab is about. */
export const logsTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "logs-tab-data",
  tabType: podLogsDockTabType,
  instantiate: async (di, tab) => {
    const persisted = di.inject(persistedLogsTab.data, tab);
    // The cast drops the `undefined` that the box begins with. Whoever opens a tab must therefore
    // have set its data by the time the promise is fulfilled, or `staticData.clusterId` below
    // would throw.
    const [{ value: staticData }, selected] = await Promise.all([
      persisted.staticData.promise().then((box) => ({ value: box.get() as LogsTab })),
      persisted.selected.promise(),
    ]);
    const options = di.inject(logOptionsInjectable);
    const timeZone = di.inject(localeTimezoneInjectable);
    const convertToTimeZone = di.inject(convertToTimeZoneInjectionToken);
    const { pods, failure } = di.inject(getPodsOfTabInjectable)(staticData);
    const sources = createLogSources(
      computed(() => pods.get() ?? []),
      selected,
    );

    const startReading = () => di.inject(readLogsInjectable)(staticData.clusterId, sources.sources);
    const reading = observable.box(startReading(), { deep: false });
    const lines = computed(() => reading.get().lines.get());
    const visibleRange = observable.box({ start: 0, end: 0 }, { equals: comparer.structural });

    const stopReloading = reaction(
      () => selected.get(),
      () => {
        // The old reading has to stop first: after `set`, the box gives only the new one, and
        // nothing here could reach the old one any more.
        reading.get().stop();
        reading.set(startReading());
      },
    );

    const search = createLogSearch(lines);
    const clusterIsReady = di.inject(clusterIsReadyInjectionToken, staticData.clusterId);
    const areOlderLoading = computed(() => reading.get().older.areLoading.get());
    const loadOlder = () => reading.get().older.load();

    // What is looked for may be in any line.
    const stopLoadingForSearch = reaction(
      () => search.pattern.get() !== undefined && reading.get().older.areThere.get(),
      (isNeeded) => {
        // The reaction follows a boolean, so typing on in a search that is already under way does
        // not load again. A load starts when the value turns from false to true.
        if (isNeeded) {
          void loadOlder();
        }
      },
    );

    const formatTime = computed(() => {
      const zone = timeZone.get();

      return createTimeFormat((milliseconds) => convertToTimeZone(milliseconds, zone).utcOffset());
    });

    const { podsFor } = staticData;

    /** For the user. Nothing while the pods are on their way. */
    const whyNothingIsShown = computed(() => {
      // The order of the checks matters. Lines that exist but aren't shown can only be filtered
      // out, and a failure to get pods must be told before their absence is.
      if (lines.get().length > 0) {
        return "No line matches the filter.";
      }

      if (failure.get() !== undefined) {
        return failure.get();
      }

      if (pods.get()?.length === 0) {
        return podsFor.kind === "single"
          ? `There is no pod "${podsFor.ref.name}" now.`
          : `The ${podsFor.ref.kind} "${podsFor.ref.name}" has no pods now.`;
      }

      if (pods.get() && sources.sources.get().length === 0) {
        return "Select whose logs you want to see.";
      }

      // Without pods this gives `undefined`, so nothing is claimed too early. With no problems the
      // joined text is empty, and `||` goes on to the last message.
      return pods.get() && (reading.get().problems.get().join("\n") || "There are no logs yet.");
    });

    return {
      staticData,
      sources,
      clusterIsReady,
      search,
      areOlderLoading,
      loadOlder,
      whyNothingIsShown,
      visibleRange,
      format: computed((): LineFormat => {
        const selectedPods = sources.selectedPods.get();
        // Two pods with one source each make 2 > 2, which is false, so pod names are enough. One
        // pod with two sources makes 2 > 1 and shows container names; two pods with three sources
        // show both. A single source gets no name.
        const hasSeveralContainers = sources.sources.get().length > selectedPods.length;
        const getPodName = (line: LogLine) => line.podName;
        const getContainerName = (line: LogLine) => line.containerName;
        const getBoth = (line: LogLine) => `${line.podName}/${line.containerName}`;
        const getName = selectedPods.length > 1 ? getPodName : undefined;

        return {
          formatTime: options.showsTimestamps.get() ? formatTime.get() : undefined,
          getResourceName: hasSeveralContainers ? (getName ? getBoth : getContainerName) : getName,
        };
      }),
      stop: disposer(stopReloading, stopLoadingForSearch, () => reading.get().stop()),
    };
  },
  // The data is a promise, so a tab closed while still loading is stopped as soon as its data is
  // there.
  onClose: async (data) => (await data).stop(),
});
