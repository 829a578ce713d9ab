/*
 * Finds, fetches and installs newer versions, with all the state in one closure. A check reads the
 * signed feed of the channel and stores a wanted release, and the download takes that release and
 * unpacks it as "next" in the installation's folder. The swap itself waits for the process to
 * exit, when a handler either puts "next" in place or removes it. Download therefore needs an
 * earlier check that found something.
 */
import { rmSync } from "node:fs";
import { join } from "node:path";
import { observable, runInAction } from "mobx";
import { gt } from "semver";
import { applicationInformationToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  autoUpdaterRequestHeadersToken,
  requestRestartOfAppInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import { type FetchResponse, fetchInjectionToken } from "#core/fetch/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { maybeGet } from "#core/utilities/reactive/reactive.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { createEvents } from "#desktop/events.ts";
import { findInstallation } from "#desktop/main/system/installation.ts";
import { readReturnedFrom, readVersionIn, takePlace } from "#desktop/main/system/versions.ts";
import { getFeedName, type Release } from "../contracts.ts";
import { afterApplicationUpdateIsDownloadedInjectionToken } from "./contracts.ts";
import { readFeed } from "./feed.ts";
import { unpackRelease } from "./unpack.ts";

/**
 * Undefined where no installation is found. The updater then stays inactive.
 */
export const installationInjectable = getInjectable({
  id: "installation",
  causesSideEffects: true,
  instantiate: () => findInstallation(),
});

/** Throws where the line breaks. */
async function* readWhole(answer: FetchResponse) {
  // `yield*` passes the pieces on and gives back the stream's final result, which a `for await`
  // loop would drop. Unwrapping it reports a broken connection as such, and not as an archive of
  // the wrong size.
  unwrapResult(yield* answer.stream());
}

/** Finds newer versions, fetches them and lets them take this one's place. */
export const updaterInjectable = make("updater", (di) => {
  const { version: ownVersion } = di.inject(applicationInformationToken);
  const feed = di.inject(buildSettingInjectionToken, "OSTREL_UPDATE_FEED");
  const publicKey = di.inject(buildSettingInjectionToken, "OSTREL_UPDATE_PUBLIC_KEY");
  const installation = di.inject(installationInjectable)?.folder;
  const request = di.inject(fetchInjectionToken);
  const events = createEvents<{
    progress: { readonly percentage: number };
    beforeQuit: undefined;
  }>();

  const activity = observable.box<"checking" | "downloading" | undefined>();
  const found = observable.box<Release | undefined>(undefined, { deep: false });
  const progress = observable.box({ percentage: 0 }, { deep: false });
  // Read at the moment of use, so a change counts from the next check or at exit.
  let settings = {
    channel: "latest",
    downgradesAreAllowed: false,
    downloadsByItself: true,
    isInstalledOnQuit: true,
  };
  let isUpdating = false;
  let isReady = false;

  // The activity is cleared on failure too, otherwise the tray item would stay disabled.
  const during = async <Outcome>(
    name: "checking" | "downloading",
    work: () => Promise<Outcome>,
  ) => {
    runInAction(() => activity.set(name));

    try {
      return await work();
    } finally {
      runInAction(() => activity.set(undefined));
    }
  };

  // The added slash keeps the last part of the feed's path: without it, a feed ending in "/stable"
  // would lose "stable" when the name is resolved. Headers without a value are left out.
  const ask = async (name: string) => {
    const headers = Object.fromEntries(
      di
        .injectMany(autoUpdaterRequestHeadersToken)
        .flatMap(Object.entries)
        .flatMap(([header, value]) => (maybeGet(value) ? [[header, maybeGet(value)]] : [])),
    );

    return unwrapResult(await request(new URL(name, `${feed}/`).href, { headers }));
  };

  // With 1.4.0 running, 1.5.0 is wanted and 1.3.0 only if downgrades are allowed. A version that
  // was returned from is refused in either case, so that it isn't installed again and again.
  const isWanted = async ({ version }: Release) =>
    version !== ownVersion &&
    (settings.downgradesAreAllowed || gt(version, ownVersion)) &&
    version !== (installation && (await readReturnedFrom(installation)));

  // Several downloads in one run share a single handler. It has to work synchronously, since Node
  // waits for nothing once "exit" is emitted, and it reads the settings only then.
  const beReadyToTakePlace = () => {
    if (!isReady) {
      isReady = true;
      process.once("exit", () => {
        if (installation && (settings.isInstalledOnQuit || isUpdating)) {
          takePlace(installation);
        } else if (installation) {
          // The next start would install it.
          rmSync(join(installation, "next"), { recursive: true, force: true });
        }
      });
    }
  };

  return {
    isActive: () => Boolean(installation && feed && publicKey),
    check: () =>
      during("checking", async () => {
        const name = getFeedName(settings.channel, process.platform, process.arch);
        const content = unwrapResult(await (await ask(name)).json());
        const release = readFeed(name, content, publicKey);
        const wanted = (await isWanted(release)) ? release : undefined;
        // Also stores undefined, so a version found earlier doesn't outlive a check that no longer
        // wants it. A check that throws leaves the old value.
        runInAction(() => found.set(wanted));

        return wanted;
      }),
    download: () =>
      during("downloading", async () => {
        const release = found.get();

        if (!release || !installation) {
          throw new Error("There is no newer version to download.");
        }

        // A version that already lies ready, perhaps from an earlier run, isn't fetched again, and
        // no progress is reported for it.
        if ((await readVersionIn(join(installation, "next"))) !== release.version) {
          const answer = await ask(release.file);
          await unpackRelease(installation, release, readWhole(answer), (percentage) => {
            runInAction(() => progress.set({ percentage }));
            events.emit("progress", { percentage });
          });
        }

        // The handler is set before the runnables are called, so it stands even if one of them
        // fails and the download rejects.
        beReadyToTakePlace();
        await di.inject(runManyInjectionToken)(afterApplicationUpdateIsDownloadedInjectionToken)();
      }),
    quitAndInstall: async () => {
      // Set before the event, so that listeners who ask already get true. It also makes the exit
      // handler install the version when installing on quit is turned off.
      isUpdating = true;
      events.emit("beforeQuit", undefined);
      await di.inject(requestRestartOfAppInjectionToken)();
      // The user stays, to save something first.
      isUpdating = false;
    },
    activity,
    found,
    progress,
    events,
    isUpdating: () => isUpdating,
    downloadsByItself: () => settings.downloadsByItself,
    // Merges a part: `{ channel: "beta" }` leaves the other three settings as they were.
    set: (changed: Partial<typeof settings>) => {
      settings = { ...settings, ...changed };
    },
  };
});
