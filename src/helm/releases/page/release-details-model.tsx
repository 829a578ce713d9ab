/*
 * Keeps what is shown of one Helm release and saves edits of its values. Loading fetches the
 * release first and its values second; text that the user has not touched is replaced by what
 * arrives, while changed text stays and is kept as a draft. Saving fetches the release afresh,
 * merges in values changed elsewhere, sends the result and loads the values again. Loading values
 * and starting an upgrade read the release through a getter that throws before the first
 * successful load.
 */
import { computed, type IObservableValue, observable, runInAction } from "mobx";
import type { ReactNode } from "react";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { mergeYaml } from "#core/utilities/parsers/merge-yaml.ts";
import { untilSecondPressIsPast } from "#core/utilities/promises/second-press.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  getReplacedRevision,
  type HelmReleaseDetails,
  type HelmReleaseName,
  type HelmReleaseRecord,
  type HelmReleaseUpdate,
  type ResourceOfRelease,
  toUserSuppliedValues,
  valuesAreOvertaken,
} from "../contracts.ts";

/** Values that the user works on. */
export type ValuesDraft = {
  readonly text: string;
  /** Those that the release had when he began. */
  readonly typedOver: string;
  /** Whether they take the place of those that the user has given, and not of all. */
  readonly isOfUserSupplied: boolean;
};

/**
 * Both halves sit in one box, so observers cannot pair an old record with new details.
 */
type DetailedRelease = {
  readonly release: HelmReleaseRecord;
  readonly details: HelmReleaseDetails;
};

export type ResourceGroup = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly isNamespaced: boolean;
  readonly resources: readonly {
    readonly apiVersion: string;
    readonly kind: string;
    readonly name: string;
    readonly namespace: string | undefined;
  }[];
};

type Dependencies = HelmReleaseName & {
  /** What the user has changed before the page was loaded anew, and keeps for the next one. */
  readonly draft: {
    readonly read: () => ValuesDraft | undefined;
    readonly keep: (draft: ValuesDraft | undefined) => void;
  };
  readonly requestDetailedHelmRelease: (
    release: HelmReleaseName,
  ) => Promise<Result<DetailedRelease>>;
  readonly requestHelmReleaseConfiguration: (
    name: string,
    namespace: string,
    all: boolean,
  ) => Promise<Result<string>>;
  readonly updateRelease: (
    name: string,
    namespace: string,
    data: HelmReleaseUpdate,
  ) => Promise<Result<void>>;
  readonly resolveHelmReleaseRepo: (
    release: HelmReleaseRecord,
    signal: AbortSignal,
  ) => Promise<Result<string>>;
  readonly showErrorNotification: (message: string) => unknown;
  readonly showSuccessNotification: (message: ReactNode) => unknown;
  readonly showUpgradeChartTab: (release: {
    readonly releaseName: string;
    readonly releaseNamespace: string;
  }) => unknown;
  readonly hideHelmReleaseDetails: () => unknown;
};

/** The state of a release's details, with what the user does with its values there. */
export class ReleaseDetailsModel {
  readonly #dependencies: Dependencies;
  readonly id: string;
  /**
   * Kept by reference, so observers react when the whole object is replaced, not to changes inside
   * it.
   */
  readonly detailedRelease = observable.box<DetailedRelease | undefined>(undefined, {
    deep: false,
  });
  readonly loadingError = observable.box<string | undefined>();
  /** As they were loaded, to know what the user has changed. */
  #loadedValues = "";
  /** Only the answer to the latest request counts. */
  #latestLoad = 0;
  /**
   * Counted apart from the loads, since switching the checkbox asks for values without loading the
   * release again.
   */
  #latestValuesRequest = 0;

  readonly configuration = {
    nonSavedValue: observable.box(""),
    isLoading: observable.box(false),
    isSaving: observable.box(false),
    /** What others have made of the values that the user has changed, too. */
    overtakenBy: observable.box<string | undefined>(),
    onChange: (value: string) => {
      set(this.configuration.nonSavedValue, value);
      this.#keepDraft();
    },
    save: () => this.#save(),
  };

  readonly onlyUserSuppliedValuesAreShown = {
    value: observable.box(false),
    // The flag changes first, because the request reads it to choose between all values and the
    // user's own. Unsaved changes are dropped on the way.
    toggle: async () => {
      const { value } = this.onlyUserSuppliedValuesAreShown;
      set(value, !value.get());
      await this.loadConfiguration();
    },
  };

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    this.id = `${dependencies.namespace}/${dependencies.name}`;
    // Class fields are set up before this body runs, so the boxes exist. A kept draft is thus in
    // place before the first load, which then leaves it alone.
    this.followDraft();
  }

  /** The user may have gone on in another window, and come back. */
  followDraft = (): void => {
    const { nonSavedValue } = this.configuration;
    const draft = this.#dependencies.draft.read();

    if (draft) {
      // The starting text must come back together with the draft, as it is the base from which
      // #catchUp merges.
      this.#loadedValues = draft.typedOver;
      set(this.onlyUserSuppliedValuesAreShown.value, draft.isOfUserSupplied);
    }

    // Without a draft the text falls back to the loaded values, so edits dropped elsewhere vanish
    // here too. An empty draft text still counts as a draft.
    set(nonSavedValue, draft?.text ?? this.#loadedValues);
  };

  getUnsavedText = (): string | undefined => this.#dependencies.draft.read()?.text;

  #keepDraft() {
    const text = this.configuration.nonSavedValue.get();
    const typedOver = this.#loadedValues;
    const isOfUserSupplied = this.onlyUserSuppliedValuesAreShown.value.get();
    // Text equal to its starting point is no change: after a: 1 was loaded, typing a: 2 keeps a
    // draft and going back to a: 1 clears it.
    this.#dependencies.draft.keep(
      text === typedOver ? undefined : { text, typedOver, isOfUserSupplied },
    );
  }

  /** What the user has changed in the values stays. */
  load = async (): Promise<void> => {
    const { name, namespace, requestDetailedHelmRelease } = this.#dependencies;
    this.#latestLoad += 1;
    const load = this.#latestLoad;
    const detailed = await requestDetailedHelmRelease({ name, namespace });

    // With loads 1 and 2 under way the counter stands at 2, so the answer to load 1 is dropped,
    // failures included, even if it comes last.
    if (load !== this.#latestLoad) {
      return;
    }

    if (!detailed.isOk) {
      set(this.loadingError, formatUnknownError(detailed.error));

      return;
    }

    runInAction(() => {
      this.detailedRelease.set(detailed.value);
      this.loadingError.set(undefined);
    });
    // Has to follow the setting of the release, from which the request takes its name and
    // namespace.
    await this.#loadValues();
  };

  /** Nothing that the user has changed stays, whatever else is loaded meanwhile. */
  loadConfiguration = (): Promise<void> => {
    // Taking the present text for the loaded one makes it count as unchanged, so the draft goes
    // and the answer may replace the text.
    this.#loadedValues = this.configuration.nonSavedValue.get();
    this.#keepDraft();

    return this.#loadValues();
  };

  async #loadValues() {
    const { nonSavedValue, isLoading, overtakenBy } = this.configuration;
    this.#latestValuesRequest += 1;
    const request = this.#latestValuesRequest;
    set(isLoading, true);
    const values = await this.#dependencies.requestHelmReleaseConfiguration(
      this.release.getName(),
      this.release.getNs(),
      !this.onlyUserSuppliedValuesAreShown.value.get(),
    );

    // The loading flag belongs to the newest request, so an outdated answer leaves it alone.
    if (request !== this.#latestValuesRequest) {
      return;
    }

    if (!values.isOk) {
      set(this.loadingError, formatUnknownError(values.error));

      return;
    }

    runInAction(() => {
      isLoading.set(false);

      // Text and starting point move together. If the user has changed something neither moves,
      // and a later save still has the old base to merge from.
      if (nonSavedValue.get() === this.#loadedValues) {
        nonSavedValue.set(values.value);
        overtakenBy.set(undefined);
        this.#loadedValues = values.value;
      }
    });
    this.#keepDraft();
  }

  #requestValues(all: boolean) {
    const { name, namespace, requestHelmReleaseConfiguration } = this.#dependencies;

    return requestHelmReleaseConfiguration(name, namespace, all);
  }

  /** Puts what the user has changed into the values that the release has now. */
  async #catchUp(): Promise<Result<undefined>> {
    const { nonSavedValue, overtakenBy } = this.configuration;
    const current = await this.#requestValues(!this.onlyUserSuppliedValuesAreShown.value.get());

    if (!current.isOk) {
      return current;
    }

    // Equal texts mean that the release still has the values the user began with, so there is
    // nothing to merge. Otherwise the arguments are the base, the user's text and the release's
    // present values.
    const merged =
      current.value === this.#loadedValues
        ? undefined
        : mergeYaml(this.#loadedValues, nonSavedValue.get(), current.value);

    if (merged?.isClash) {
      // A repeated save goes through after a clash, so the outcome is held back here while
      // isSaving still disables the Save button.
      await untilSecondPressIsPast();
    }

    if (merged) {
      // The present values become the new starting point. A clash ends this save, but the next one
      // finds both equal, skips the merge and sends the text, unless the release has changed once
      // more.
      this.#loadedValues = current.value;
      runInAction(() => {
        nonSavedValue.set(merged.text);
        overtakenBy.set(merged.isClash ? current.value : undefined);
      });
      this.#keepDraft();
    }

    return merged?.isClash ? result.error(new Error(valuesAreOvertaken)) : result.ok();
  }

  /** Those that the user gives, also when he has changed them among all that the release has. */
  async #getValuesToSend(): Promise<Result<string>> {
    // Read before the first await, so it is the same text that #save has just noted as sent.
    const text = this.configuration.nonSavedValue.get();

    return this.onlyUserSuppliedValuesAreShown.value.get()
      ? result.ok(text)
      : result.map(await this.#requestValues(false), (own) =>
          toUserSuppliedValues(this.#loadedValues, text, own),
        );
  }

  async #save() {
    const {
      name,
      namespace,
      requestDetailedHelmRelease,
      resolveHelmReleaseRepo,
      showErrorNotification,
      showSuccessNotification,
      updateRelease,
    } = this.#dependencies;
    const { isSaving } = this.configuration;
    let revision: number;
    let sent: string;
    const fail = (error: unknown) => void showErrorNotification(formatUnknownError(error));
    set(isSaving, true);

    try {
      // Others may have upgraded it a moment ago.
      const detailed = await requestDetailedHelmRelease({ name, namespace });

      if (!detailed.isOk) {
        return fail(detailed.error);
      }

      const { release } = detailed.value;
      // Noted before the update, to be compared with the revision found after it.
      revision = release.getRevision();
      const repo = await resolveHelmReleaseRepo(release, new AbortController().signal);

      if (!repo.isOk) {
        return fail(repo.error);
      }

      const caughtUp = await this.#catchUp();

      if (!caughtUp.isOk) {
        return fail(caughtUp.error);
      }

      // Taken after #catchUp, which may have put merged text into the editor.
      sent = this.configuration.nonSavedValue.get();
      const values = await this.#getValuesToSend();

      if (!values.isOk) {
        return fail(values.error);
      }

      const updated = await updateRelease(name, namespace, {
        chart: release.getChart(),
        repo: repo.value,
        version: release.getVersion(),
        values: values.value,
      });

      if (!updated.isOk) {
        showErrorNotification(
          formatUnknownError(updated.error) || "Unknown error occurred while updating release",
        );

        return;
      }
    } finally {
      // Runs on the early returns too, so a failed save does not leave the editor locked.
      set(isSaving, false);
    }

    showSuccessNotification(
      <>
        Release <b>{name}</b> successfully updated!
      </>,
    );
    // What the user has typed since stays to be saved.
    this.#loadedValues = sent;
    // An untouched editor now equals its starting point, so the draft goes and fresh values may
    // come in. If a: 2 was sent and a: 3 typed meanwhile, a: 3 stays as a draft over a: 2.
    this.#keepDraft();
    await this.#loadValues();
    const saved = await requestDetailedHelmRelease({ name, namespace });
    // The update has gone through by now, so a failure of this request just skips the comparison.
    const replaced = saved.isOk && getReplacedRevision(revision, saved.value.release.getRevision());

    if (replaced) {
      showErrorNotification(replaced);
    }
  }

  close = (): unknown => this.#dependencies.hideHelmReleaseDetails();

  startUpgradeProcess = (): void => {
    const { hideHelmReleaseDetails, showUpgradeChartTab } = this.#dependencies;
    showUpgradeChartTab({
      releaseName: this.release.getName(),
      releaseNamespace: this.release.getNs(),
    });
    hideHelmReleaseDetails();
  };

  /**
   * Throws while nothing is loaded, whereas notes and groupedResources are empty then.
   */
  get release(): HelmReleaseRecord {
    const detailed = this.detailedRelease.get();

    if (!detailed) {
      throw new Error("Tried to access release before load");
    }

    return detailed.release;
  }

  get notes(): string {
    return this.detailedRelease.get()?.details.info.notes ?? "";
  }

  readonly groupedResources = computed((): readonly ResourceGroup[] =>
    groupResources(this.detailedRelease.get()?.details.resources ?? []),
  );
}

const set = <Value,>(box: IObservableValue<Value>, value: Value) =>
  runInAction(() => box.set(value));

/** By version and kind, in the order in which they first appear. */
const groupResources = (resources: readonly ResourceOfRelease[]): readonly ResourceGroup[] => {
  // Resources without a name are left out, and so are those without metadata, for which the empty
  // default stands in.
  const named = resources.flatMap(({ apiVersion, kind, metadata: { name, namespace } = {} }) =>
    name ? [{ apiVersion, kind, name, namespace }] : [],
  );
  const byVersion = Map.groupBy(named, ({ apiVersion }) => apiVersion);

  // Versions come first, then kinds within each: v1 Service, apps/v1 Deployment, v1 Secret gives
  // the groups v1 Service, v1 Secret, apps/v1 Deployment.
  return Array.from(byVersion, ([apiVersion, ofVersion]) =>
    Array.from(
      Map.groupBy(ofVersion, ({ kind }) => kind),
      ([kind, ofKind]) => ({
        apiVersion,
        kind,
        isNamespaced: ofKind.some(({ namespace }) => namespace),
        resources: ofKind,
      }),
    ),
  ).flat();
};
