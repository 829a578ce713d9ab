import { getSharedStream } from "#core/shared-functions/contracts.ts";
import type { WatcherEvents, WatchOptions } from "./contracts.ts";

type Told<Name extends keyof WatcherEvents> = readonly [event: Name, ...args: WatcherEvents[Name]];

/** The events of a watcher, one after the other, until the signal aborts. */
export type WatcherEvent = { [Name in keyof WatcherEvents]: Told<Name> }[keyof WatcherEvents];

export const watchEventsInjectable =
  getSharedStream<
    (
      paths: string | readonly string[],
      options: WatchOptions & { readonly signal: AbortSignal },
    ) => AsyncIterable<WatcherEvent>
  >("watch-events");
