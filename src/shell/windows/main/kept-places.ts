import { join } from "node:path";
import { isEqual } from "es-toolkit";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasTypedProperty, isBoolean, isNumber } from "#core/utilities/values/guards.ts";
import type { Bounds } from "#desktop/contracts.ts";
import type { DesktopWindow, WindowLayout } from "#desktop/main/windows/desktop-window.ts";
import {
  readDirectoryNamesInjectable,
  readJsonFileInjectable,
  removePathInjectable,
  statInjectable,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";

/** How a window was left. */
export type KeptPlace = {
  /** Where it lies while it is shown normally. */
  readonly bounds: Bounds;
  readonly isMaximized: boolean;
  readonly isFullScreen: boolean;
};

const isBounds = (value: unknown): value is Bounds =>
  isObject(value) &&
  ["x", "y", "width", "height"].every((key) => hasTypedProperty(value, key, isNumber));

const isKeptPlace = (value: unknown): value is KeptPlace =>
  isObject(value) &&
  hasTypedProperty(value, "bounds", isBounds) &&
  hasTypedProperty(value, "isMaximized", isBoolean) &&
  hasTypedProperty(value, "isFullScreen", isBoolean);

/** A minimised window comes back as it was before, and so does one that leaves full screen. */
const toKeptPlace = (
  { normalBounds, state }: WindowLayout,
  before: KeptPlace | undefined,
): KeptPlace => ({
  bounds: normalBounds,
  isMaximized: state === "maximized" || (state !== "normal" && before?.isMaximized === true),
  isFullScreen: state === "fullscreen" || (state === "minimized" && before?.isFullScreen === true),
});

/** Long enough for a window on the move not to be written at every step, short enough to survive most crashes. */
const delayOfWriting = 300;

const timeToKeep = 180 * 24 * 60 * 60 * 1000;

export const folderOfPlacesInjectable = make("folder-of-kept-window-places", async (di) =>
  join(await di.inject(directoryForUserDataInjectionToken), "windows"),
);

export const pathOfPlaceInjectable = make(
  "path-of-kept-window-place",
  (di) => async (id: string) =>
    join(
      await di.inject(folderOfPlacesInjectable),
      `${di.inject(getPredictableIdInjectionToken)(id)}.json`,
    ),
);

export const readKeptPlaceInjectable = make(
  "read-kept-window-place",
  (di) => async (id: string) => {
    const read = await di.inject(readJsonFileInjectable)(
      await di.inject(pathOfPlaceInjectable)(id),
    );

    return read.isOk && isKeptPlace(read.value) ? read.value : undefined;
  },
);

export const writeKeptPlaceInjectable = make(
  "write-kept-window-place",
  (di) => async (id: string, place: KeptPlace) => {
    const path = await di.inject(pathOfPlaceInjectable)(id);
    // Also when it is the same as before: the time of the file tells when the window was there last.
    const written = await di.inject(writeFileAtomicallyInjectionToken)(path, JSON.stringify(place));

    if (!written.isOk) {
      di.inject(logWarningInjectionToken)(
        `[ELECTRON-WINDOW]: The place of window "${id}" could not be kept`,
        written.error,
      );
    }
  },
);

/** Keeps the place of a window for its next opening, from now until it closes. */
export const keepPlaceInjectable = make(
  "keep-window-place",
  (di) => (id: string, window: DesktopWindow, kept: KeptPlace | undefined) => {
    let place = toKeptPlace(window.layout(), kept);
    let timer: NodeJS.Timeout | undefined;

    const write = () => {
      clearTimeout(timer);
      timer = undefined;

      const written = di.inject(writeKeptPlaceInjectable)(id, place);
      const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);
      const withdraw = involveInGracefulClose(`keep-window-place(${id})`, () => written);
      void written.finally(withdraw);
    };

    window.on("layout", (layout) => {
      const before = place;
      place = toKeptPlace(layout, before);

      // Mostly only its focus or title has changed.
      if (!isEqual(place, before)) {
        timer ??= setTimeout(write, delayOfWriting);
      }
    });
    window.on("close", write);
  },
);

/** Most sub-windows are opened once, and each leaves its place behind. */
export const forgetOldPlacesInjectable = getInjectable({
  id: "forget-old-window-places",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const folder = await di.inject(folderOfPlacesInjectable);
      const names = await di.inject(readDirectoryNamesInjectable)(folder);

      for (const name of names.isOk ? names.value : []) {
        const path = join(folder, name);
        const stats = await di.inject(statInjectable)(path);

        if (stats.isOk && Date.now() - stats.value.mtimeMs > timeToKeep) {
          await di.inject(removePathInjectable)(path);
        }
      }
    },
  }),
});
