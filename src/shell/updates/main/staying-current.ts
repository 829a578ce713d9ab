/*
 * Looks for newer versions at intervals and on request, and turns the outcome into news for the
 * windows. The startable waits for a visible, connected window, then starts a timer whose looks go
 * through the same process as those of the tray. That process checks, downloads and tells the
 * result, and shares one run between callers who overlap. What was told unasked is persisted, so
 * that it isn't repeated after a restart.
 */
import { computed, observable, reaction, runInAction, when } from "mobx";
import { gt } from "semver";
import {
  afterApplicationIsLoadedInjectionToken,
  applicationInformationToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isErrnoException } from "#core/utilities/errors/errors.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { keepPlace, readReturnedFrom } from "#desktop/main/system/versions.ts";
import { updateChannelPreferenceInjectable } from "#settings/user-preferences/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { installUpdateInjectable, type UpdateNews, updateNewsChannel } from "../contracts.ts";
import {
  processCheckingForUpdatesInjectionToken,
  quitAndInstallUpdateNowInjectable,
} from "./contracts.ts";
import { UntrustedNewsError } from "./feed.ts";
import { installationInjectable, updaterInjectable } from "./updater.ts";

/**
 * Six hours in milliseconds: 21,600,000.
 */
const timeBetweenChecks = 6 * 60 * 60 * 1_000;

/**
 * Keyed by error code. A failed unpacking on a full disk arrives with ENOSPC as well, because the
 * unpacking sets that code itself.
 */
const reasons: Readonly<Record<string, string>> = {
  ENOSPC: "The disk is full.",
  EACCES: "You may not write to the folder that Ostrel lies in.",
  EPERM: "You may not write to the folder that Ostrel lies in.",
  EROFS: "The folder that Ostrel lies in can't be written to.",
};

/**
 * A known code gives its sentence, so ENOSPC becomes "The disk is full." Anything else gives the
 * first line of the error's text, as the rest may run to thousands of lines.
 */
const tellReason = (error: unknown) =>
  (isErrnoException(error) && reasons[error.code ?? ""]) ||
  formatUnknownError(error).split("\n")[0];

/**
 * The number is left out because `tell` assigns it.
 */
type Told = Omit<UpdateNews, "number">;

/** What the user hears of updates, and has heard. */
export const newsInjectable = make("update-news", (di) => {
  // Number 0 means that nothing has been told in this run.
  const news = observable.box<UpdateNews>({ number: 0 }, { deep: false });
  const heard = di.inject(getPersistedInjectionToken)(
    ["updates", "heard"],
    observable.map<string, string>([], { deep: false }),
  );

  // Replaces the news as a whole, so a ready version also clears an earlier failure. The number
  // rises even when the words are the same, which lets a window notice the repetition.
  const tell = (told: Told) =>
    runInAction(() => news.set({ ...told, number: news.get().number + 1 }));

  return {
    current: computed(() => news.get()),
    tell,
    /** Tells what nobody has asked for, unless he was told the same before, also in an earlier run. */
    tellOnce: async (kind: "failure" | "returnedFrom", text: string) => {
      // The persisted texts are awaited before the comparison. Nothing is awaited between
      // comparing and storing, so two overlapping calls with the same text can't both tell it.
      const before = await heard.promise();

      if (before.get(kind) !== text) {
        runInAction(() => before.set(kind, text));
        tell({ [kind]: text });
      }
    },
    /** What failed works again. */
    forgetFailure: async () => {
      // Without this, the same failure would stay silent if it came back after a success.
      const before = await heard.promise();
      runInAction(() => before.delete("failure"));
    },
  };
});

export const updateNewsObserver = getComputedChannelObserverInjectable(
  updateNewsChannel,
  (di) => di.inject(newsInjectable).current,
);

export const installUpdate = implement(
  installUpdateInjectable,
  (di) => () => di.inject(quitAndInstallUpdateNowInjectable)(),
);

/**
 * Its variables live as long as the injectable, which is how overlapping calls find each other's
 * run.
 */
export const processCheckingForUpdates = provide(processCheckingForUpdatesInjectionToken, (di) => {
  const { check, download, downloadsByItself } = di.inject(updaterInjectable);
  const { tell, tellOnce, forgetFailure } = di.inject(newsInjectable);
  let underWay: Promise<{ readonly updateIsReadyToBeInstalled: boolean }> | undefined;
  /** He may ask while we look by ourselves. */
  let hasUserAsked = false;

  // The flag is read when the failure happens, not when the look began, so a user who joins a
  // timed look still gets his answer.
  const tellFailure = async (failure: string) =>
    hasUserAsked ? tell({ failure }) : tellOnce("failure", failure);

  const beCurrent = async () => {
    const found = await check().catch(async (error: unknown) => {
      // Without a network, a look that nobody asked for fails in silence.
      if (hasUserAsked || error instanceof UntrustedNewsError) {
        await tellFailure(`Ostrel could not look for updates. ${tellReason(error)}`);
      }

      throw error;
    });

    // Without automatic downloading, a timed look ends here with the found version merely known. A
    // request from the user goes on to the download.
    if (!found || (!hasUserAsked && !downloadsByItself())) {
      return { updateIsReadyToBeInstalled: false };
    }

    try {
      await download();
    } catch (error) {
      // The error is thrown on after it was told, because the caller must not take the failed
      // attempt for "no update".
      await tellFailure(`Ostrel ${found.version} could not be installed. ${tellReason(error)}`);
      throw error;
    }

    tell({ readyVersion: found.version });
    await forgetFailure();

    return { updateIsReadyToBeInstalled: true };
  };

  return (source) => {
    // The flag must be set before the run starts or is joined. Any source but "timer" counts as
    // the user, and a later timed look doesn't take that back.
    hasUserAsked ||= source !== "timer";
    // One run at a time: a second call gets the same promise. Both variables are cleared however
    // the run ends, otherwise a failed one would be answered forever.
    underWay ??= beCurrent().finally(() => {
      underWay = undefined;
      hasUserAsked = false;
    });

    return underWay;
  };
});

/** Looks for newer versions while the application runs, once its window is there. */
export const stayingCurrent = getTemporalStartableStoppable({
  id: "staying-current",
  getStartAndGetStopper: (di) => () => {
    const installation = di.inject(installationInjectable)?.folder;
    const stop = disposer();

    // Outside an installation nothing is started, and the stopper has nothing to undo.
    if (!installation) {
      return stop;
    }

    const { isActive, set } = di.inject(updaterInjectable);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);
    const channel = di.inject(updateChannelPreferenceInjectable).value;
    const window = di.inject(applicationWindowInjectionToken);

    const look = withOrphanPromiseFor("look-for-updates")(() =>
      di.inject(processCheckingForUpdatesInjectionToken)("timer"),
    );

    // A version that didn't reach its window is told of only if it is newer than this one: 2.0.0
    // is news while 1.9.0 runs, but not once 2.1.0 does. This happens even where the updater is
    // inactive and no timer is set.
    const begin = withOrphanPromiseFor("stay-current")(async () => {
      const returnedFrom = await readReturnedFrom(installation);
      await keepPlace(installation);

      // It stays known, so that nobody installs it again. A newer version than that has nothing to do with it.
      if (returnedFrom && gt(returnedFrom, di.inject(applicationInformationToken).version)) {
        await di.inject(newsInjectable).tellOnce("returnedFrom", returnedFrom);
      }

      if (isActive()) {
        const timer = setInterval(look, timeBetweenChecks);
        stop.push(() => clearInterval(timer));
        look();
      }
    });

    // The reaction comes first and fires at once, so the chosen channel is set before the first
    // look. The wait for the window fires a single time, and both end with the stopper.
    stop.push(
      reaction(
        () => channel.get().id,
        (id) => set({ channel: id }),
        { fireImmediately: true },
      ),
      when(() => window.connectedPage.get() !== undefined && window.isVisible.get(), begin),
    );

    return stop;
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
