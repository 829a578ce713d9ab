/*
 * Watches the package.json and the entrypoint of extensions, and sends a message on a channel once
 * their files have been quiet for a moment. Watchers are kept by the path of package.json, at most
 * one for each, and starting again replaces a watcher only if the entrypoint has changed.
 */
import { stat } from "node:fs/promises";
import { dirname, join } from "node:path";
import { make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { take } from "#core/utilities/collections/maps.ts";
import { toFilledText } from "#core/utilities/values/filled-text.ts";
import {
  readJsonFileInjectable,
  type Watcher,
  watchInjectable,
} from "#storage/file-system/contracts.ts";
import {
  extensionChangedChannel,
  startWatchingExtensionInjectable,
  stopWatchingExtensionInjectable,
} from "../watching.ts";

/** Builds write several files, one after the other. In milliseconds. */
const quietTime = 200;

/**
 * A file that can't be read counts as changed at 0, so it doesn't look newer than a positive time.
 */
const getTimeOfChange = (path: string) =>
  stat(path).then(
    ({ mtimeMs }) => mtimeMs,
    () => 0,
  );

export const extensionWatchersInjectable = make(
  "extension-watchers",
  () => new Map<string, { readonly entrypoint: string | undefined; readonly watcher: Watcher }>(),
);

export const startWatchingExtensionImplementation = implement(
  startWatchingExtensionInjectable,
  (di) => {
    const watchers = di.inject(extensionWatchersInjectable);
    const watch = di.inject(watchInjectable);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);

    // Without a time to compare with, no change is later than infinity, and only what happens from
    // now on is told.
    return async (packageJsonPath, since = Number.POSITIVE_INFINITY) => {
      const read = await di.inject(readJsonFileInjectable)(packageJsonPath);
      const entrypoint = toFilledText(Object(read.isOk ? read.value : undefined).main);

      // The check with has is needed because an extension without an entrypoint would otherwise
      // look the same as one not watched yet: both give undefined.
      if (
        watchers.has(packageJsonPath) &&
        watchers.get(packageJsonPath)?.entrypoint === entrypoint
      ) {
        return;
      }

      void watchers.get(packageJsonPath)?.watcher.close();
      let waiting: NodeJS.Timeout | undefined;
      const files = [
        packageJsonPath,
        ...(entrypoint ? [join(dirname(packageJsonPath), entrypoint)] : []),
      ];
      const watcher = watch(files, {
        depth: 0,
        ignoreInitial: true,
        ignorePermissionErrors: true,
      });
      const tellSoon = () => {
        // Each event starts the wait anew. Writes at 0, 150 and 300 ms lead to one message, at
        // about 500 ms.
        clearTimeout(waiting);
        waiting = setTimeout(
          () => sendMessage(extensionChangedChannel, { packageJsonPath }),
          quietTime,
        );
      };

      watcher.on("add", tellSoon);
      watcher.on("change", tellSoon);
      watchers.set(packageJsonPath, { entrypoint, watcher });
      // Files that are already there raise no event, so changes made between since and the start
      // of watching are found by their times. Looking only after the listeners are set leaves no
      // gap between the two.
      const changes = await Promise.all(files.map(getTimeOfChange));

      if (changes.some((time) => time > since)) {
        tellSoon();
      }
    };
  },
);

export const stopWatchingExtensionImplementation = implement(
  stopWatchingExtensionInjectable,
  (di) => async (packageJsonPath) => {
    await take(di.inject(extensionWatchersInjectable), packageJsonPath)?.watcher.close();
  },
);
