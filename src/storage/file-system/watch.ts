/*
 * Offers a watcher that passes a stream of events on to an emitter, and a wait for a path that is
 * built on it. Closing a watcher aborts its stream and waits until the loop over it has ended. The
 * closing application can call the same function.
 */
import { getDirnameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { createTypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import {
  pathExistsInjectable,
  type WatcherEvents,
  waitForPathInjectable,
  watchInjectable,
} from "./contracts.ts";
import { watchEventsInjectable } from "./watch-events.ts";

export const watchImplementation = implement(watchInjectable, (di) => {
  const watchEvents = di.inject(watchEventsInjectable);
  const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

  return (paths, options) => {
    const closing = new AbortController();
    const emitter = createTypedEventEmitter<WatcherEvents>();

    const tellAll = async () => {
      const events = watchEvents(paths, { ...options, signal: closing.signal });

      for await (const [event, ...args] of events) {
        emitter.emit(event, ...(args as never));
      }
    };

    // A stream that breaks off with an error reaches the listeners as an "error" event, like the
    // errors that the watcher tells.
    const watching = tellAll().catch((error: Error) => emitter.emit("error", error));

    const close = () => {
      closing.abort();
      withdraw();

      return watching;
    };
    const withdraw = involveInGracefulClose(`watch(${paths})`, close);

    return { on: emitter.on, close };
  };
});

export const waitForPathImplementation = implement(waitForPathInjectable, (di) => {
  const watch = di.inject(watchInjectable);
  const pathExists = di.inject(pathExistsInjectable);
  const getDirnameOfPath = di.inject(getDirnameOfPathInjectionToken);

  const waitForPath = async (path: string): Promise<void> => {
    if (await pathExists(path)) {
      return;
    }

    const folder = getDirnameOfPath(path);
    // Climbs to the nearest folder that exists, then comes down again. For /a/b/c with only /a
    // there, it watches /a until b appears, and then /a/b for c.
    await waitForPath(folder);
    // Chokidar also tells of what is there when it starts, so a path that appeared since the check
    // above isn't missed.
    const watcher = watch(folder, { depth: 0 });

    try {
      await new Promise<void>((resolve, reject) => {
        const look = (added: string) => {
          if (added === path) {
            resolve();
          }
        };

        watcher.on("add", look);
        watcher.on("addDir", look);
        watcher.on("error", reject);
      });
    } finally {
      await watcher.close();
    }
  };

  return waitForPath;
});
