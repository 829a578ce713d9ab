import { setTimeout } from "node:timers/promises";
import { isEqual } from "es-toolkit";
import type { Bounds, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

type Place = { readonly bounds: Bounds; readonly state: WindowState };

export type Placement = {
  readonly read: () => Promise<Place>;
  readonly setState: (state: WindowState) => Promise<void>;
  /** Brings a window that is in this state back to how it was before, which may be maximised. */
  readonly leave: (state: WindowState) => Promise<void>;
  /** Brings the window into its normal state first. What is left out stays. */
  readonly setBounds: (bounds: Partial<Bounds>) => Promise<void>;
};

/** How long a window manager may take to carry out a change before we go on without it. */
const patience = 1000;

const hasSameSize = (one: Bounds, other: Bounds) =>
  one.width === other.width && one.height === other.height;

/** Where one browser window stands, and the means to put it elsewhere. */
export const createPlacement = (devTools: DevTools, windowId: number): Placement => {
  const read = async () => {
    const { bounds } = await devTools.send("Browser.getWindowBounds", { windowId });
    const { left = 0, top = 0, width = 0, height = 0, windowState: state = "normal" } = bounds;

    return { bounds: { x: left, y: top, width, height }, state };
  };

  /** Window managers answer in their own time, many with an animation; what we ask before its end is lost. */
  const settle = async (state: WindowState, former: Place) => {
    const giveUp = performance.now() + patience;
    // Some tell the new state, and the new position, before the window has its new size.
    const isResized = former.state !== "minimized" && state !== "minimized";
    let before: Place | undefined;

    while (performance.now() < giveUp) {
      const now = await read();
      const isThere =
        now.state !== former.state && !(isResized && hasSameSize(now.bounds, former.bounds));

      if (isThere && isEqual(now, before)) {
        return;
      }

      before = now;
      await setTimeout(30);
    }
  };

  const changeState = async (state: WindowState, former: Place) => {
    await devTools.send("Browser.setWindowBounds", { windowId, bounds: { windowState: state } });
    await settle(state, former);
  };

  const leave = async (state: WindowState) => {
    const current = await read();

    if (current.state === state) {
      await changeState("normal", current);
    }
  };

  const setState = async (state: WindowState) => {
    if ((await read()).state === state) {
      return;
    }

    await leave("minimized");
    await leave("fullscreen");
    const current = await read();

    if (current.state !== state) {
      await changeState(state, current);
    }
  };

  return {
    read,
    setState,
    leave,
    setBounds: async ({ x, y, width, height }: Partial<Bounds>) => {
      await setState("normal");
      const given = Object.entries({ left: x, top: y, width, height }).flatMap(([name, value]) =>
        value === undefined ? [] : [[name, Math.round(value)]],
      );

      await devTools.send("Browser.setWindowBounds", {
        windowId,
        bounds: Object.fromEntries(given),
      });
    },
  };
};
