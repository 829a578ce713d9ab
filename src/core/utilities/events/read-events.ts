import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { onAbort } from "./abort.ts";

/**
 * Lets what a listener is told be read piece by piece, until the signal aborts. The listening starts with
 * the reading, and is over when the reading is:
 *
 *     for await (const path of readEvents<string>((tell) => watchFolder(folder, tell), signal)) { … }
 */
export async function* readEvents<Event>(
  listen: (tell: (event: Event) => void) => Disposer,
  signal: AbortSignal,
): AsyncGenerator<Event, void, void> {
  const told: Event[] = [];
  let wake = noop;

  const stopListening = listen((event) => {
    told.push(event);
    wake();
  });
  const stopWaiting = onAbort(signal, () => wake());

  try {
    while (!signal.aborted) {
      for (const event of told.splice(0)) {
        yield event;

        if (signal.aborted) {
          return;
        }
      }

      if (told.length === 0) {
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
    }
  } finally {
    stopWaiting();
    await stopListening();
  }
}
