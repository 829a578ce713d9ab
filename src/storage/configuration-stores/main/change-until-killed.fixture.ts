/*
 * Sets up main's side of a store in a process of its own, with the folder and the first number
 * taken from the command line. A substitute desktop without windows is put in place before the
 * notebook opens, and its services then carry rising numbers to main's listener.
 */
import { writeSync } from "node:fs";
import { join } from "node:path";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import { createServices } from "#desktop/connection/services.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { substitute } from "#testing/overrides.ts";
import { legacyStoreSyncMainChannel } from "../contracts.ts";
import { persistentStorageMainFeature } from "./feature.ts";
import { createProcess, openNotebook } from "./notebook.fixture.ts";

// Changes a store as a window would, and tells of each change that is written, until somebody kills it.

const [folder = "", first] = process.argv.slice(2);
const di = createProcess(folder, messagingFeatureForMain, persistentStorageMainFeature);
const services = createServices<DesktopWindow>();
substitute(di, desktopInjectionToken, {
  services,
  windows: { all: () => [] },
} as unknown as Desktop);

const { storage } = await openNotebook(di);
storage.loadAndStartSyncing();

// The loop never awaits, so no timer gets a turn between two changes.
for (let number = Number(first); ; number += 1) {
  const state = { notebook: { pages: { number }, filling: "x".repeat(30_000) } };
  // Having neither a base nor an id, the state is taken whole instead of being merged.
  const message = { path: join(folder, "notebook.json"), state };
  services.tell(legacyStoreSyncMainChannel.id, message, {} as DesktopWindow);
  // Written synchronously after `tell` has returned, so that a kill can't take a buffered number
  // along.
  writeSync(1, `${number}\n`);
}
