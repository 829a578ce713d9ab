import type { Bounds, WindowState } from "../../contracts.ts";
import type { Events } from "../../events.ts";
import type { WindowEvents, WindowLayout, WindowOptions } from "./desktop-window.ts";
import type { Placement } from "./placement.ts";

const sizeWithin = (
  { width, height }: Bounds,
  { isResizable = true, minimumSize, bounds: given }: WindowOptions,
) => ({
  width: isResizable ? Math.max(width, minimumSize?.width ?? 0) : given.width,
  height: isResizable ? Math.max(height, minimumSize?.height ?? 0) : given.height,
});

/** What a window looks like from outside, and the changes of it. Until it is shown, it is only planned. */
export const createWindowLayout = (
  options: WindowOptions,
  placement: Placement,
  emit: Events<WindowEvents>["emit"],
) => {
  let isShown = false;
  let layout: WindowLayout = {
    title: "",
    bounds: options.bounds,
    normalBounds: options.bounds,
    state: options.state ?? "normal",
    isFocused: false,
    zoomFactor: 1,
  };

  const update = (changes: Partial<WindowLayout>) => {
    const before = layout;
    layout = { ...layout, ...changes };
    const { bounds, state, title, zoomFactor, isFocused } = layout;

    if (before.bounds.x !== bounds.x || before.bounds.y !== bounds.y) {
      emit("move", bounds);
    }
    if (before.bounds.width !== bounds.width || before.bounds.height !== bounds.height) {
      emit("resize", bounds);
    }
    if (before.state !== state) {
      emit("state", state);
    }
    if (before.title !== title) {
      emit("title", title);
    }
    if (before.zoomFactor !== zoomFactor) {
      emit("zoom", zoomFactor);
    }
    if (before.isFocused !== isFocused) {
      emit(isFocused ? "focus" : "blur", undefined);
    }
  };

  /** Takes over where the window stands now, and puts right what the user made too small. */
  const follow = async () => {
    if (!isShown) {
      return;
    }

    const { bounds, state } = await placement.read();
    update({ bounds, state, ...(state === "normal" ? { normalBounds: bounds } : {}) });
    const size = sizeWithin(bounds, options);

    if (state === "normal" && (size.width !== bounds.width || size.height !== bounds.height)) {
      await placement.setBounds(size);
    }
  };

  return {
    current: () => layout,
    isShown: () => isShown,
    update,
    follow,

    show: async () => {
      if (!isShown) {
        await placement.setBounds(layout.normalBounds);
        await placement.setState(layout.state);
        isShown = true;
        await follow();
      }
    },
    setBounds: async (bounds: Partial<Bounds>) => {
      if (isShown) {
        await placement.setBounds(bounds);
        await follow();
      } else {
        const normalBounds = { ...layout.normalBounds, ...bounds };
        update({ bounds: normalBounds, normalBounds, state: "normal" });
      }
    },
    setState: async (state: WindowState) => {
      if (isShown) {
        await placement.setState(state);
        await follow();
      } else {
        update({ state });
      }
    },
  };
};
