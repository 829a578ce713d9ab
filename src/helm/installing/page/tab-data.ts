/*
 * Holds the state of a tab for installing a chart, and installs it. The chart comes from the input
 * of the tab, the choices are persisted, and the typed values are drafts. Once these are loaded,
 * the versions and the default values are requested. Picking another version loads its defaults
 * and merges the user's changes into them. Installing needs loaded defaults, a namespace and an
 * editor without errors; it stores the release and clears the drafts.
 */
import { computed, observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { backoffCallerInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { mergeYaml } from "#core/utilities/parsers/merge-yaml.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import {
  type ChartToInstall,
  type HelmChart,
  requestHelmChartValuesInjectionToken,
  requestHelmChartVersionsInjectionToken,
} from "#helm/charts/contracts.ts";
import {
  type HelmReleaseName,
  type InstalledHelmRelease,
  requestInstallHelmChartInjectionToken,
  toUserSuppliedValues,
} from "#helm/releases/contracts.ts";
import {
  type DockTabProps,
  dockTabHasUnsavedTextInjectionToken,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDockViewTabLifespanPersistedInjectionToken,
  getDraftInjectionToken,
  getTabInputInjectionToken,
} from "#workspace/dock/contracts.ts";

/**
 * The docks store this string with their tabs, and the migration of older docks finds the tabs by
 * it.
 */
export const installChartTabType = "install-helm-chart";

/** In milliseconds, before values that could not be loaded are asked for again. */
const pause = 5_000;

/** What the user has chosen besides the values. */
type Choices = {
  readonly version: string;
  readonly namespace: string;
  readonly releaseName: string;
};

/**
 * Kept apart from the tab data so that the migration can reach the same stored choices, also for
 * tabs in another dock.
 */
export const getChoicesInjectable = make("get-choices-of-install-chart-tab", (di) => {
  const getPersisted = di.inject(getDockViewTabLifespanPersistedInjectionToken);

  // The box starts empty and holds a plain object that is replaced as a whole, so a change has to
  // go through set.
  return (tab: DockTabProps) =>
    getPersisted(tab, "choices", observable.box<Partial<Choices>>({}, { deep: false }));
});

/** The chart that a tab was opened for, and how the user wants it installed. */
export const installChartTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "install-helm-chart-tab-data",
  tabType: installChartTabType,
  instantiate: (di, tab) => {
    const getPersisted = di.inject(getDockViewTabLifespanPersistedInjectionToken);
    const requestVersions = di.inject(requestHelmChartVersionsInjectionToken);
    const requestValues = withTryForResult(di.inject(requestHelmChartValuesInjectionToken));
    // Belongs to the latest loading of values. Starting another one or closing the tab aborts it.
    let loading = new AbortController();
    const showError = di.inject(showErrorNotificationInjectionToken);

    const input = di.inject(getTabInputInjectionToken)<ChartToInstall>(tab);
    const choices = di.inject(getChoicesInjectable)(tab);
    // Values often hold passwords, so they are on no disk.
    const values = di.inject(getDraftInjectionToken)(tab, "values", () => true);
    /** The values of the chart that the user has changed. */
    const typedOver = di.inject(getDraftInjectionToken)(tab, "typed-over", () => true);

    const versions = observable.box<readonly HelmChart[] | undefined>(undefined, { deep: false });
    // Undefined means not loaded yet. An empty string is a loaded answer, of a chart without
    // values.
    const defaultValues = observable.box<string | undefined>(undefined);
    const error = observable.box("");
    const isInstalling = observable.box(false);
    const installedRelease = getPersisted(
      tab,
      "installed",
      observable.box<HelmReleaseName | undefined>(undefined, { deep: false }),
    );
    // They may tell passwords, so they are on no disk either. The details of the release have them, too.
    const notes = observable.box("");

    const chart = computed(() => input.reactive.current()?.get());
    // Gives an empty string both while the choices are still being loaded and when nothing has
    // been chosen.
    const getChoice = (name: keyof Choices) => choices.reactive.current()?.get()[name] ?? "";
    // An empty choice falls back to the version the tab was opened with: with 1.0.0 in the input
    // and nothing chosen, it is 1.0.0.
    const version = computed(() => getChoice("version") || (chart.get()?.version ?? ""));
    const choose = (changes: Partial<Choices>) =>
      runInAction(() => {
        const state = choices.reactive.current();
        // Merges into what was chosen before: a new namespace leaves the version and the release
        // name as they are. Until the choices are loaded, this does nothing.
        state?.set({ ...state.get(), ...changes });
      });

    /** What the user has typed stays. Otherwise the values are those of the version. */
    const loadValues = async ({ repo, name }: ChartToInstall) => {
      const wanted = version.get();
      loading.abort();
      loading = new AbortController();
      // Kept in a constant because the variable will point to another controller as soon as a
      // newer loading starts. This run must go on looking at its own signal.
      const { signal } = loading;
      // Blocks installing until the new defaults are there, so values are not compared with those
      // of another version. Text the user has typed stays visible meanwhile.
      runInAction(() => defaultValues.set(undefined));

      // Without them, all that the user installs would be frozen, also in the chart's next versions.
      const loaded = await di.inject(backoffCallerInjectionToken)(
        () => requestValues(repo, name, wanted),
        {
          signal,
          initialTimeout: pause,
          scaleFactor: 1,
          maxAttempts: Number.MAX_SAFE_INTEGER,
          // The scale factor of 1 keeps the pause at five seconds, and the attempts go on until
          // one succeeds or the signal aborts. Only the first failure is shown, or a notification
          // would come up at each attempt.
          onIntermediateError: (failure, attempt) => {
            if (attempt === 1 && !signal.aborted) {
              showError(`Failed to load the values of the chart: ${formatUnknownError(failure)}`);
            }
          },
        },
      );

      // An answer that arrives after a newer loading has started is dropped. Otherwise the
      // defaults of the earlier version could replace those of the chosen one.
      if (loaded.isOk && !signal.aborted) {
        // There is something to merge only if the user has typed and the defaults underneath
        // differ from the new ones. The merge gets three texts: the old defaults, the user's text
        // and the new defaults.
        const [text, before] = [values.text.get(), typedOver.text.get()];
        // Else what the version before had by itself would count as the user's.
        const merged =
          text === undefined || before === undefined || before === loaded.value
            ? undefined
            : mergeYaml(before, text, loaded.value);

        runInAction(() => {
          defaultValues.set(loaded.value);

          // Both drafts move on together, so the next change of version compares the user's text
          // with the defaults it was last merged into.
          if (merged) {
            values.set(merged.text);
            typedOver.set(loaded.value);
          }
        });
      }
    };

    const load = async () => {
      // The stored choices come first because they decide which version's values are requested,
      // and the drafts because they are merged with the answer.
      await Promise.all([choices.promise(), values.untilLoaded(), typedOver.untilLoaded()]);
      const toInstall = (await input.promise()).get();

      if (toInstall) {
        const { repo, name } = toInstall;
        const [found] = await Promise.all([requestVersions(repo, name), loadValues(toInstall)]);
        runInAction(() => versions.set(found));
      }
    };

    // Runs in the background, since the data has to be returned at once. The parts that are still
    // loading read as undefined or empty until then.
    di.inject(withOrphanPromiseForInjectionToken)("load-chart-to-install")(load)();

    const text = computed(() => values.text.get() ?? defaultValues.get());

    // Gives the first reason that applies, or undefined if the chart can be installed. The toolbar
    // shows the reason as the tooltip of its button.
    const whyNotInstallable = computed(() => {
      if (error.get()) {
        return error.get();
      }

      if (defaultValues.get() === undefined) {
        return "The values are still on their way";
      }

      return getChoice("namespace") ? undefined : "Select a namespace first";
    });

    return {
      end: () => loading.abort(),
      chart,
      versions,
      version,
      setVersion: async (chosen: string) => {
        // The choice has to be stored first, because loading reads the version from there.
        choose({ version: chosen });
        const toInstall = chart.get();

        if (toInstall) {
          await loadValues(toInstall);
        }
      },
      namespace: computed(() => getChoice("namespace")),
      setNamespace: (namespace: string) => choose({ namespace }),
      releaseName: computed(() => getChoice("releaseName")),
      setReleaseName: (releaseName: string) => choose({ releaseName }),
      values: text,
      // With defaults "a: 1", typing "a: 2" stores that text and remembers "a: 1" as what was
      // typed over. Typing "a: 3" changes only the text. Going back to "a: 1" clears both, so the
      // tab has no changes any more.
      setValues: (typed: string) => {
        const isChanged = typed !== defaultValues.get();

        if (!isChanged || values.text.get() === undefined) {
          typedOver.set(isChanged ? defaultValues.get() : undefined);
        }

        values.set(isChanged ? typed : undefined);
      },
      error,
      setError: (message: string) => runInAction(() => error.set(message)),
      isInstalling,
      /** Also after a restart, so that nobody installs the chart once more. */
      installed: computed((): InstalledHelmRelease | undefined => {
        const release = installedRelease.reactive.current()?.get();

        // The stored release has no notes, so they are added from memory. After a restart they are
        // an empty string.
        return release && { ...release, notes: notes.get() };
      }),
      whyNotInstallable,
      hasUnsavedText: async () => {
        // Before the draft is loaded its text would be undefined, and unsaved values would be
        // taken for none.
        await values.untilLoaded();

        return values.text.get() !== undefined;
      },

      install: async () => {
        const toInstall = chart.get();

        // The keyboard reaches this function without the button, so the conditions are checked
        // here too. The flag is set before the first await, which makes a second call during an
        // installation return at once.
        if (!toInstall || whyNotInstallable.get() || isInstalling.get()) {
          return;
        }

        runInAction(() => isInstalling.set(true));

        try {
          // The notes are split off because the rest is persisted and they must not be.
          const { notes: told, ...release } = await di.inject(
            requestInstallHelmChartInjectionToken,
            toInstall.clusterId,
          )({
            name: getChoice("releaseName"),
            namespace: getChoice("namespace"),
            chart: toInstall.name,
            repo: toInstall.repo,
            version: version.get(),
            // What the chart has by itself is left to it, also in its next version.
            values: toUserSuppliedValues(defaultValues.get() ?? "", text.get() ?? ""),
          });
          runInAction(() => {
            notes.set(told);
            installedRelease.reactive.current()?.set(release);
          });
          // Reached only after success, so the tab no longer counts as unsaved. After a failure
          // the user's text is still there for another try.
          values.set(undefined);
          typedOver.set(undefined);
        } catch (failure) {
          showError(`Failed to install the chart: ${formatUnknownError(failure)}`, {
            id: `install ${tab.tabId}`,
            clusterId: toInstall.clusterId,
          });
        } finally {
          runInAction(() => isInstalling.set(false));
        }
      },
    };
  },
  onClose: ({ end }) => end(),
});

/**
 * Answers for tabs of this type whether they hold unsaved text. Text equal to the defaults does
 * not count, as it is not kept as a draft.
 */
export const valuesToInstallAreUnsavedInjectable = getInjectable({
  id: "values-to-install-are-unsaved",
  injectionToken: dockTabHasUnsavedTextInjectionToken.for(installChartTabType),
  instantiate: (di) => (tab) => di.inject(installChartTabData.data, tab).hasUnsavedText(),
});
