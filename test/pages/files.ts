/*
 * Tries the window's file access over a given connection to main, with a container that has only
 * the messaging and file features. It writes JSON, reads it back, reads a path that was not
 * written, and streams the file to count its bytes.
 */
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { mainProcessInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { messagingFeatureForRenderer } from "#core/messaging/page/feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import {
  createReadStreamInjectionToken,
  readJsonFileSyncInjectable,
  writeJsonFileSyncInjectable,
} from "#storage/file-system/contracts.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";

/** Writes and reads a file as a window does that can't wait, and gives what it has read. */
export const useFile = async (main: MainProcess, path: string) => {
  const di = createContainer("window");
  registerFeature(di, messagingFeatureForRenderer, fsWindowFeature);
  di.register(
    getInjectable2({
      id: "main-process",
      injectionToken: mainProcessInjectionToken,
      instantiate: () => () => main,
    }),
    getInjectable2({
      id: "platform-facts",
      injectionToken: platformFactsInjectionToken,
      // Only these two facts are there; the cast hides that any other would be undefined.
      instantiate: () => () => ({ platform: "linux", workingFolder: "/" }) as PlatformFacts,
    }),
  );

  // Nothing is awaited up to the stream, so the write is done before the read. "ö" and "ß" take
  // two bytes each in UTF-8, which makes the size differ from the number of characters.
  const writing = di.inject(writeJsonFileSyncInjectable)(path, { text: "Größe" });
  const reading = di.inject(readJsonFileSyncInjectable)(path);
  const missing = di.inject(readJsonFileSyncInjectable)(`${path}-missing`);
  let size = 0;

  for await (const bytes of di.inject(createReadStreamInjectionToken)(path)) {
    size += bytes.length;
  }

  return { writing, reading, missing, size };
};
