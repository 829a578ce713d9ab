import { setTimeout } from "node:timers/promises";
import type { Bounds, WindowState } from "../../contracts.ts";
import type { DevTools } from "../browser/devtools.ts";

export type Placement = { readonly bounds: Bounds; readonly state: WindowState };

/** How long a window manager may take to carry out a change before we go on without it. */
const patience = 1000;

/** Where one browser window stands, and the means to put it elsewhere. */
export const createPlacement = (devTools: DevTools, windowId: number) => {
  const read = async (): Promise<Placement> => {
    const { bounds } = await devTools.send("Browser.getWindowBounds", { windowId });
    const { left = 0, top = 0, width = 0, height = 0, windowState = "normal" } = bounds;

    return { bounds: { x: left, y: top, width, height }, state: windowState };
  };

  const changeState = async (state: WindowState) => {
    await devTools.send("Browser.setWindowBounds", { windowId, bounds: { windowState: state } });
    const giveUp = performance.now() + patience;

    // The window manager answers in its own time, and what we ask before that is lost.
    while ((await read()).state !== state && performance.now() < giveUp) {
      await setTimeout(10);
    }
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
