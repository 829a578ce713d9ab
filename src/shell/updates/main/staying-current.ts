import { observable, reaction, runInAction, when } from "mobx";
import {
  afterApplicationIsLoadedInjectionToken,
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
import { installUpdateInjectable, type UpdateNews, updateNewsChannel } from "../contracts.ts";
import {
  processCheckingForUpdatesInjectionToken,
  quitAndInstallUpdateNowInjectable,
} from "./contracts.ts";
import { UntrustedNewsError } from "./feed.ts";
import { installationInjectable, updaterInjectable } from "./updater.ts";

const timeBetweenChecks = 6 * 60 * 60 * 1_000;

const reasons: Readonly<Record<string, string>> = {
  ENOSPC: "The disk is full.",
  EACCES: "You may not write to the folder that Ostrel lies in.",
  EPERM: "You may not write to the folder that Ostrel lies in.",
  EROFS: "The folder that Ostrel lies in can't be written to.",
};

const tellReason = (error: unknown) =>
  (isErrnoException(error) && reasons[error.code ?? ""]) || formatUnknownError(error);

export const newsInjectable = make("update-news", () =>
  observable.box<UpdateNews>({}, { deep: false }),
);

export const updateNewsObserver = getComputedChannelObserverInjectable(updateNewsChannel, (di) =>
  di.inject(newsInjectable),
);

export const installUpdate = implement(
  installUpdateInjectable,
  (di) => () => di.inject(quitAndInstallUpdateNowInjectable)(),
);

export const processCheckingForUpdates = provide(processCheckingForUpdatesInjectionToken, (di) => {
  const { check, download, downloadsByItself } = di.inject(updaterInjectable);
  const news = di.inject(newsInjectable);
  const tell = (told: UpdateNews) => runInAction(() => news.set(told));
  let underWay: Promise<{ readonly updateIsReadyToBeInstalled: boolean }> | undefined;

  const beCurrent = async (source: string) => {
    const found = await check().catch((error: unknown) => {
      // Without a network, a look that nobody asked for fails in silence.
      if (source !== "timer" || error instanceof UntrustedNewsError) {
        tell({ failure: `Ostrel could not look for updates. ${tellReason(error)}` });
      }

      throw error;
    });

    if (!found || (source === "timer" && !downloadsByItself())) {
      return { updateIsReadyToBeInstalled: false };
    }

    try {
      await download();
    } catch (error) {
      tell({ failure: `Ostrel ${found.version} could not be installed. ${tellReason(error)}` });
      throw error;
    }

    tell({ readyVersion: found.version });

    return { updateIsReadyToBeInstalled: true };
  };

  return (source) => {
    underWay ??= beCurrent(source).finally(() => {
      underWay = undefined;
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

    const begin = withOrphanPromiseFor("stay-current")(async () => {
      const returnedFrom = await readReturnedFrom(installation);
      await keepPlace(installation);

      if (returnedFrom) {
        runInAction(() => di.inject(newsInjectable).set({ returnedFrom }));
      }

      if (isActive()) {
        const timer = setInterval(look, timeBetweenChecks);
        stop.push(() => clearInterval(timer));
        look();
      }
    });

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
