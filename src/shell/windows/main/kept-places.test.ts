/*
 * Tries the keeping of window places against real files in a temporary folder. Each test gets a
 * new container and a new folder that stands in for the user data directory, so kept files can't
 * pass from one test to the next. The tests cover the removal of old files, the writing after
 * layout changes, and the reading of a file with unusable content.
 */
import { mkdir, mkdtempDisposable, readdir, utimes, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import type { WindowState } from "#desktop/contracts.ts";
import { createEvents } from "#desktop/events.ts";
import type { WindowEvents } from "#desktop/main/windows/desktop-window.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { substitute } from "#testing/overrides.ts";
import { electronWindowMainFeature } from "./feature.ts";
import {
  forgetOldPlacesInjectable,
  keepPlaceInjectable,
  pathOfPlaceInjectable,
  readKeptPlaceInjectable,
  writeKeptPlaceInjectable,
} from "./kept-places.ts";

let folder: Awaited<ReturnType<typeof mkdtempDisposable>>;
let di: Container;

beforeEach(async () => {
  folder = await mkdtempDisposable(join(tmpdir(), "ostrel-places-"));
  di = createContainer("main");
  // The real file system feature is used below, and the files it writes are what the tests look
  // at.
  di.permitSideEffects();
  registerFeature(di, fsMainFeature, electronWindowMainFeature);
  // Has to come before anything asks for the folder of places, which is derived from this
  // directory. The value is a promise because the real one is awaited too.
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve(folder.path));
});

afterEach(() => folder.remove());

const bounds = { x: 0, y: 0, width: 800, height: 600 };

it("forgets the places of windows that were not open for half a year", async () => {
  const place = { bounds, isMaximized: false, isFullScreen: false };
  const write = di.inject(writeKeptPlaceInjectable);
  const places = join(folder.path, "windows");

  await write("used", place);
  // The file name is derived from the id and isn't known here, so it is read while this is the
  // only file.
  const [used = ""] = await readdir(places);
  await write("forgotten", place);
  // One day more than the 180 days that a place is kept.
  const longAgo = new Date(Date.now() - 181 * 24 * 3_600_000);

  // Both files are aged, so only the second writing of "used" can tell them apart.
  for (const name of await readdir(places)) {
    await utimes(join(places, name), longAgo, longAgo);
  }

  // It was opened and closed again where it had been.
  await write("used", place);
  // Writes the same content again. The file survives only because its modification time is
  // renewed, which is why writing must not be skipped for an unchanged place.
  await di.inject(forgetOldPlacesInjectable).run();

  expect(await readdir(places)).toEqual([used]);
});

it("keeps how a window is after each change, should the application not live to see it close", async () => {
  const { on, emit } = createEvents<WindowEvents>();
  const getLayout = (state: WindowState) => ({
    title: "",
    isFocused: true,
    bounds: { ...bounds, width: 1_920 },
    normalBounds: bounds,
    state,
  });
  // Only what keepPlace uses of a window: its events and its present layout. The width of 1920 in
  // bounds differs from the 800 in normalBounds, so the test fails if the wrong one is kept.
  const window = { on, layout: () => getLayout("normal") };
  di.inject(keepPlaceInjectable)("some-window", window as never, undefined);
  const read = () => di.inject(readKeptPlaceInjectable)("some-window");

  // The order matters, as each state builds on the one before. Full screen keeps the earlier
  // isMaximized, minimised keeps both flags, and normal clears both.
  for (const [state, isMaximized, isFullScreen] of [
    ["maximized", true, false],
    ["fullscreen", true, true],
    ["minimized", true, true],
    ["normal", false, false],
  ] as const) {
    emit("layout", getLayout(state));
    // Polled, because a change is written only after a delay of 300 ms.
    await expect.poll(read).toEqual({ bounds, isMaximized, isFullScreen });
  }
});

it("opens a window in its usual place when the kept one can't be read", async () => {
  const path = await di.inject(pathOfPlaceInjectable)("some-window");
  // Nothing was written yet, so the folder of places doesn't exist.
  await mkdir(dirname(path));
  // This is valid JSON, so reading the file succeeds and it is the check of the four numbers in
  // bounds that turns it down.
  const place = { bounds: { ...bounds, width: null }, isMaximized: false, isFullScreen: false };
  await writeFile(path, JSON.stringify(place));

  expect(await di.inject(readKeptPlaceInjectable)("some-window")).toBeUndefined();
});
