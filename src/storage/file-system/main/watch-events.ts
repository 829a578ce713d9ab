/*
 * Turns the callbacks of a chokidar watcher into one stream of tuples that start with the event's
 * name. The watcher starts inside the function given to `readEvents`, which gets back the way to
 * close it.
 */
import { watch } from "chokidar";
import { implement } from "#core/shared-functions/contracts.ts";
import { readEvents } from "#core/utilities/events/read-events.ts";
import { type WatcherEvent, watchEventsInjectable } from "../watch-events.ts";
import { toFileStats } from "./stats.ts";

const pathEvents = ["add", "addDir", "change", "unlink", "unlinkDir"] as const;

export const watchEventsImplementation = implement(
  watchEventsInjectable,
  () =>
    (paths, { signal, ...options }) =>
      readEvents<WatcherEvent>((tell) => {
        const watcher = watch([paths].flat(), options);

        for (const event of pathEvents) {
          // Removals come without stats, so these stay undefined there instead of being converted.
          watcher.on(event, (path, stats) => tell([event, path, stats && toFileStats(stats)]));
        }

        watcher.on("error", (error) => tell(["error", error as Error]));
        watcher.on("ready", () => tell(["ready"]));

        return () => watcher.close();
      }, signal),
  { causesSideEffects: true },
);
