/*
 * Holds what an upgrade tab knows of its release and what the user wants of it. On creation it
 * loads the release with its values, then the versions of its chart; where none are found, it asks
 * for the place of a local chart. The user's text is a draft that covers the current values, and a
 * second draft keeps the values that it began from. From these, catchUp merges what others have
 * changed, while markAsUpgraded makes the sent text the current one and loads again.
 */
import { debounce, isEqual } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { mergeYaml } from "#core/utilities/parsers/merge-yaml.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { untilSecondPressIsPast } from "#core/utilities/promises/second-press.ts";
import {
  type HelmChart,
  readLocalHelmChartInjectionToken,
  refusalOfLocalChartLocation,
  requestHelmChartsInjectionToken,
  requestHelmChartVersionsInjectionToken,
  resolveHelmReleaseRepoInjectionToken,
} from "#helm/charts/contracts.ts";
import {
  type HelmReleaseRecord,
  requestDetailedHelmReleaseInjectionToken,
  requestHelmReleaseConfigurationInjectionToken,
  valuesAreOvertaken,
} from "#helm/releases/contracts.ts";
import { nextWatchRetryDelay } from "#kube/api/watch.ts";
import {
  dockTabHasUnsavedTextInjectionToken,
  getAutoCleaningDockTabLifecycleDataInjectableBunch,
  getDraftInjectionToken,
  getTabInputInjectionToken,
} from "#workspace/dock/contracts.ts";
import { helmReleaseChartLocationsInjectionToken } from "../contracts.ts";

export const upgradeChartTabType = "upgrade-helm-chart";

export type ReleaseToUpgrade = {
  readonly clusterId: string;
  readonly releaseName: string;
  readonly releaseNamespace: string;
};

/** The chart at the place that the user has typed, as far as it is known. */
export type LocalChart =
  | { readonly state: "reading" }
  | { readonly state: "chart"; readonly name: string; readonly version: string }
  | {
      readonly state: "other-chart";
      readonly name: string;
      readonly version: string;
      readonly releaseChart: string;
    }
  | { readonly state: "problem"; readonly message: string };

/** How long a pause in typing is, in milliseconds. */
const pause = 400;

/** Helm keeps what values say, but neither their order nor comments. */
const haveSameMeaning = (values: string, known: string | undefined) =>
  known !== undefined && isEqual(yaml.parse(values), yaml.parse(known));

/** The release that a tab was opened for, and how the user wants it to be. */
export const upgradeChartTabData = getAutoCleaningDockTabLifecycleDataInjectableBunch({
  id: "upgrade-helm-chart-tab-data",
  tabType: upgradeChartTabType,
  instantiate: (di, tab) => {
    const input = di.inject(getTabInputInjectionToken)<ReleaseToUpgrade>(tab);
    // Values often hold passwords, so they are on no disk.
    const draft = di.inject(getDraftInjectionToken)(tab, "values", () => true);
    /** The values that the release had when the user began to change them. */
    const typedOver = di.inject(getDraftInjectionToken)(tab, "typed-over", () => true);

    // Aborted when the tab closes, which ends the loop of loadPersistently and is also passed to
    // its wait between tries.
    const ending = new AbortController();
    const release = observable.box<HelmReleaseRecord | undefined>(undefined, { deep: false });
    const releaseError = observable.box<string | undefined>();
    const currentValues = observable.box<string | undefined>();
    const valuesError = observable.box("");
    const versions = observable.box<readonly HelmChart[] | undefined>(undefined, { deep: false });
    const chosenVersion = observable.box<HelmChart | undefined>(undefined, { deep: false });
    // Stays false where the release's repository can't be resolved. The versions then come from
    // each repository with a chart of that name, so an equal version number doesn't prove that it
    // is the same chart.
    const isDeployedVersionKnown = observable.box(false);
    // Who only wants other values gets no other version, and never another chart of the same name.
    const version = computed(
      () =>
        chosenVersion.get() ??
        (isDeployedVersionKnown.get()
          ? versions.get()?.find((some) => some.getVersion() === release.get()?.getVersion())
          : undefined),
    );
    const isLocationAsked = observable.box(false);
    const location = observable.box("");
    const localChart = observable.box<LocalChart | undefined>(undefined, { deep: false });

    const readLocalChart = async () => {
      // Taken once at the start. If the user types another place while this one is read, tell
      // drops the result, so a slow answer for an old place can't replace that for the new one.
      const path = location.get();
      const releaseChart = release.get()?.getChart() ?? "";
      const refusal = refusalOfLocalChartLocation(path);
      const tell = (read: LocalChart | undefined) => {
        if (path === location.get()) {
          runInAction(() => localChart.set(read));
        }
      };

      // Neither an empty nor a refused place is read. An empty one clears the state, and a refused
      // one becomes a problem with the reason as its message.
      if (!path || refusal) {
        tell(path && refusal ? { state: "problem", message: `${refusal}.` } : undefined);

        return;
      }

      tell({ state: "reading" });

      try {
        const chart = await di.inject(readLocalHelmChartInjectionToken)(path);
        // Only the names are compared. The version may differ, as it does in an upgrade.
        tell(
          chart.name === releaseChart
            ? { state: "chart", ...chart }
            : { state: "other-chart", ...chart, releaseChart },
        );
      } catch (error) {
        tell({ state: "problem", message: formatUnknownError(error) });
      }
    };
    const readLocalChartAfterPause = debounce(readLocalChart, pause);

    const requestVersions = async (repository: string | undefined, chart: string) => {
      // Without a known repository, each one that lists a chart of this name is asked, and the
      // versions of all are joined into one list. If one of the requests fails, the whole fails.
      const repositories =
        repository === undefined
          ? (await di.inject(requestHelmChartsInjectionToken)())
              .filter((some) => some.getName() === chart)
              .map((some) => some.getRepository())
          : [repository];
      const found = await Promise.all(
        repositories.map((some) => di.inject(requestHelmChartVersionsInjectionToken)(some, chart)),
      );

      return found.flat();
    };

    const loadVersions = async (loaded: HelmReleaseRecord, { clusterId }: ReleaseToUpgrade) => {
      const repo = await di.inject(resolveHelmReleaseRepoInjectionToken)(
        loaded,
        new AbortController().signal,
      );
      const found = await requestVersions(repo.isOk ? repo.value : undefined, loaded.getChart());

      if (found.length === 0) {
        const recalled = await di
          .inject(helmReleaseChartLocationsInjectionToken, clusterId)
          .recall(loaded.getNs(), loaded.getName());
        runInAction(() => {
          isLocationAsked.set(true);
          // A place that the user has typed in the meantime goes before the remembered one.
          location.set(location.get() || (recalled ?? ""));
        });

        return readLocalChart();
      }

      // One action for all three, so that version is never computed from the new list with the old
      // flag.
      runInAction(() => {
        isLocationAsked.set(false);
        isDeployedVersionKnown.set(repo.isOk);
        versions.set(found);
      });
    };

    /** The chart decides the values that the user has not given, also in its next version. */
    const requestValues = ({ clusterId, releaseName, releaseNamespace }: ReleaseToUpgrade) =>
      di.inject(requestHelmReleaseConfigurationInjectionToken, clusterId)(
        releaseName,
        releaseNamespace,
        false,
      );

    const load = async () => {
      const target = (await input.promise()).get();

      // Without a target there is nothing to load. No error is set, so loadPersistently ends as
      // after a success.
      if (!target) {
        return;
      }

      const { clusterId, releaseName: name, releaseNamespace: namespace } = target;

      try {
        // The drafts are awaited along with the requests, so once the release is set, the value
        // shown already takes a draft into account.
        const [detailed, values] = await Promise.all([
          di.inject(requestDetailedHelmReleaseInjectionToken, clusterId)({ name, namespace }),
          requestValues(target),
          draft.untilLoaded(),
          typedOver.untilLoaded(),
        ]);
        runInAction(() => {
          release.set(detailed.release);
          releaseError.set(undefined);

          // A text that means the same stays as it is. After an upgrade with "a: 1 # mine", helm
          // answers "a: 1", and replacing the text would lose the user's comment.
          if (!haveSameMeaning(values, currentValues.get())) {
            currentValues.set(values);
          }
        });
        // Inside the try, so a failure to find versions also sets releaseError and has the whole
        // load tried again.
        await loadVersions(detailed.release, target);
      } catch (error) {
        runInAction(() => releaseError.set(formatUnknownError(error)));
      }
    };

    /** What can't be loaded is tried again. */
    const loadPersistently = async () => {
      // Load doesn't reject but leaves its failure in releaseError, so that is what decides on
      // another try. The number of the attempt sets the length of the wait.
      for (let attempt = 0; !ending.signal.aborted; attempt += 1) {
        await load();

        if (releaseError.get() === undefined) {
          return;
        }

        await di.inject(delayInjectionToken)(nextWatchRetryDelay(attempt), ending.signal);
      }
    };

    di.inject(withOrphanPromiseForInjectionToken)("load-release-to-upgrade")(loadPersistently)();

    const catchUp = async (target: ReleaseToUpgrade) => {
      const { clusterId, releaseName: name, releaseNamespace: namespace } = target;
      const [detailed, current] = await Promise.all([
        di.inject(requestDetailedHelmReleaseInjectionToken, clusterId)({ name, namespace }),
        requestValues(target),
      ]);
      // Read only after the requests, so that what the user typed while they ran is part of the
      // merge.
      const [text, before] = [draft.text.get(), typedOver.text.get()];
      // Compares with the values that the draft began from or, where there is none, with those
      // last known.
      const isSame = haveSameMeaning(current, before ?? currentValues.get());
      runInAction(() => {
        release.set(detailed.release);

        if (!isSame) {
          currentValues.set(current);
        }
      });
      // A merge of three texts: what the user began from, what they made of it and what the
      // release has now. If both began from "a: 1" and "b: 1", the user's "a: 2" and another's "b:
      // 2" are both kept. There is nothing to merge if the release's values mean the same as
      // before or the user has changed nothing.
      const merged =
        isSame || text === undefined || before === undefined
          ? undefined
          : mergeYaml(before, text, current);

      // The clash is told only after a possible double click is over, so that its second press
      // can't pass for consent to the merged text.
      if (merged?.isClash) {
        await untilSecondPressIsPast();
      }

      // Both drafts move on together and before the error is thrown. When catchUp is called again,
      // the values then equal those typed over, so it passes unless others have changed them once
      // more.
      if (merged) {
        draft.set(merged.text);
        typedOver.set(current);
      }

      if (merged?.isClash) {
        throw new Error(valuesAreOvertaken);
      }
    };

    return {
      end: () => ending.abort(),
      input: computed(() => input.reactive.current()?.get()),
      release,
      releaseError,
      currentValues,
      values: {
        value: computed(() => draft.text.get() ?? currentValues.get()),
        set: (text: string) => {
          const isChanged = text !== currentValues.get();

          // Keeps what the first change began from. With "a: 1" as the current values, typing "a:
          // 12" stores "a: 1", and typing on to "a: 123" leaves that alone. Storing it each time
          // would take values loaded in between as the user's base, and catchUp would miss what
          // others had changed. Going back to "a: 1" clears both drafts.
          if (!isChanged || draft.text.get() === undefined) {
            typedOver.set(isChanged ? currentValues.get() : undefined);
          }

          draft.set(isChanged ? text : undefined);
        },
        error: valuesError,
        setError: (error: string) => runInAction(() => valuesError.set(error)),
      },
      versions,
      isDeployedVersionKnown,
      version: {
        value: version,
        // Undefined takes the choice back, and version falls back to the deployed one where that
        // is known.
        set: (chosen: HelmChart | undefined) => runInAction(() => chosenVersion.set(chosen)),
      },
      chartLocation: {
        isAsked: isLocationAsked,
        location,
        setLocation: (path: string) => {
          runInAction(() => location.set(path));
          // The place changes at once, but the chart is read only when no further change has come
          // for the length of the pause.
          readLocalChartAfterPause();
        },
        value: computed(() => location.get().trim()),
        localChart,
      },
      /** What the user has changed stays. */
      reload: loadPersistently,
      /**
       * Puts that into the values that the release has now. Throws where others have changed the same, until the user
       * knows of it.
       */
      catchUp,
      hasUnsavedText: async () => {
        // Before the draft is loaded, its missing text would look like no change. The comparison
        // below matters too, as newly loaded values may have come to equal the draft.
        await draft.untilLoaded();
        const text = draft.text.get();

        return text !== undefined && text !== currentValues.get();
      },
      /** What was sent is no change any more, so the editor follows the release again. */
      markAsUpgraded: (sentValues: string) => {
        // The sent text becomes the current one before load runs, so load finds the same meaning
        // in helm's answer and keeps the user's order and comments.
        runInAction(() => {
          chosenVersion.set(undefined);
          currentValues.set(sentValues);
        });

        // Text that was typed while the upgrade ran is a new change: it stays as the draft, and
        // the sent values become what it began from. If there is no draft or it equals what was
        // sent, both drafts are cleared.
        const hasTypedOn = ![undefined, sentValues].includes(draft.text.get());
        typedOver.set(hasTypedOn ? sentValues : undefined);

        if (!hasTypedOn) {
          draft.set(undefined);
        }

        // A single try, without the repetitions of loadPersistently. A failure is left in
        // releaseError.
        return load();
      },
    };
  },
  onClose: ({ end }) => end(),
});

export const valuesToUpgradeAreUnsavedInjectable = getInjectable({
  id: "values-to-upgrade-are-unsaved",
  injectionToken: dockTabHasUnsavedTextInjectionToken.for(upgradeChartTabType),
  // Asks the data that belongs to the given tab. The answer comes only once that tab's draft is
  // loaded.
  instantiate: (di) => (tab) => di.inject(upgradeChartTabData.data, tab).hasUnsavedText(),
});
