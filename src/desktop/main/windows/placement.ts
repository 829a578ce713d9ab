import { setTimeout } from "node:timers/promises";
import type { Bounds, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

export type Placement = {
  readonly read: () => Promise<{ readonly bounds: Bounds; readonly state: WindowState }>;
  readonly setState: (state: WindowState) => Promise<void>;
  /** Brings the window into its normal state first. What is left out stays. */
  readonly setBounds: (bounds: Partial<Bounds>) => Promise<void>;
};

/** How long a window manager may take to carry out a change before we go on without it. */
const patience = 1000;

/** Where one browser window stands, and the means to put it elsewhere. */
export const createPlacement = (devTools: DevTools, windowId: number): Placement => {
  const read = async () => {
    const { bounds } = await devTools.send("Browser.getWindowBounds", { windowId });
    const { left = 0, top = 0, width = 0, height = 0, windowState: state = "normal" } = bounds;

    return { bounds: { x: left, y: top, width, height }, state };
  };

  /** Window managers answer in their own time, many with an animation; what we ask before its end is lost. */
  const settle = async (state: WindowState) => {
    const giveUp = performance.now() + patience;
    let before = "";

    while (performance.now() < giveUp) {
      const now = await read();
      const text = JSON.stringify(now);

      if (now.state === state && text === before) {
        return;
      }

      before = text;
      await setTimeout(30);
    }
  };

  const changeState = async (state: WindowState) => {
    await devTools.send("Browser.setWindowBounds", { windowId, bounds: { windowState: state } });
    await settle(state);
  };

  const setState = async (state: WindowState) => {
    const { state: current } = await read();

    if (current === state) {
      return;
    }

    if (current !== "normal") {
      await changeState("normal");
    }

    if (state !== "normal") {
      await changeState(state);
    }
  };

  return {
    read,
    setState,
    setBounds: async ({ x, y, width, height }: Partial<Bounds>) => {
      await setState("normal");
      const wanted = { left: x, top: y, width, height };
      const given = Object.entries(wanted).filter(([, value]) => value !== undefined);

      await devTools.send("Browser.setWindowBounds", {
        windowId,
        bounds: Object.fromEntries(given.map(([name, value]) => [name, Math.round(Number(value))])),
      });
    },
  };
};
