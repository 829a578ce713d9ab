/*
 * Holds the layout of a window and keeps it in step with the real one. Until `show`, changes just
 * edit the plan; `show` applies it, and from then on changes go through the placement and `follow`
 * reads back what came of them. While a change is under way `follow` does nothing, so that places
 * passed through on the way are not recorded.
 */
import { isEqual } from "es-toolkit";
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

/** The layout of a window as it looks from outside, and its changes. Until the window is shown, it is only planned. */
export const createWindowLayout = (
  options: WindowOptions,
  placement: Placement,
  emit: Events<WindowEvents>["emit"],
) => {
  let isShown = false;
  // A count and not a flag, since changes may overlap: the first to end must not let `follow` read
  // while another still runs.
  let changesUnderWay = 0;
  // Bounds set while the window was shown, kept until it is found in its normal state, where they
  // can be applied.
  let boundsToReturnTo: Bounds | undefined;
  let layout: WindowLayout = {
    title: options.title ?? "",
    bounds: options.bounds,
    normalBounds: options.bounds,
    state: options.state ?? "normal",
    isFocused: false,
  };

  // Replaces the layout before it emits, so a listener that asks for the current one gets the new
  // values. The comparison goes by content: reading the same place again emits nothing.
  const update = (changes: Partial<WindowLayout>) => {
    const before = layout;
    layout = { ...layout, ...changes };

    if (before.isFocused !== layout.isFocused) {
      emit(layout.isFocused ? "focus" : "blur", undefined);
    }

    if (!isEqual(before, layout)) {
      emit("layout", layout);
    }
  };

  /** Takes over where the window stands now, and puts right what the user made too small. */
  const follow = async () => {
    // What is seen in the middle of a change is no place that anybody chose.
    if (!isShown || changesUnderWay > 0) {
      return;
    }

    const { bounds, state } = await placement.read();

    if (state !== "normal") {
      update({ bounds, state });
      return;
    }

    if (boundsToReturnTo) {
      // The empty change is filled up from `boundsToReturnTo` by `setBounds`, which applies it and
      // follows again.
      await setBounds({});
      return;
    }

    update({ bounds, state, normalBounds: bounds });
    const size = sizeWithin(bounds, options);

    if (size.width !== bounds.width || size.height !== bounds.height) {
      await placement.setBounds(size);
    }
  };

  const change = async (action: () => Promise<void>) => {
    changesUnderWay += 1;

    try {
      await action();
    } finally {
      changesUnderWay -= 1;
    }

    await follow();
  };

  const setBounds = async (bounds: Partial<Bounds>) => {
    if (!isShown) {
      const normalBounds = { ...layout.normalBounds, ...bounds };
      update({ bounds: normalBounds, normalBounds, state: "normal" });
      return;
    }

    // Given values win over the kept ones. The kept ones are cleared before the change, because
    // the `follow` at its end would otherwise apply them again without end.
    const wanted = { ...boundsToReturnTo, ...bounds };
    boundsToReturnTo = undefined;
    await change(() => placement.setBounds(wanted));
  };

  return {
    current: () => layout,
    isShown: () => isShown,
    update,
    follow,

    show: async () => {
      if (!isShown) {
        await change(async () => {
          // Bounds come first: setting them brings the window into its normal state, which would
          // undo a state set before.
          await placement.setBounds(layout.normalBounds);
          await placement.setState(layout.state);
          // Set inside the action, so that the `follow` after it already counts the window as
          // shown. If the placement fails, the window stays planned.
          isShown = true;
        });
      }
    },
    setBounds,
    setNormalBounds: (normalBounds: Bounds) => {
      boundsToReturnTo = isShown ? normalBounds : undefined;
      update({ normalBounds });
    },
    setState: async (state: WindowState) => {
      if (isShown) {
        await change(() => placement.setState(state));
      } else {
        update({ state });
      }
    },
    leave: async (state: WindowState) => {
      if (isShown) {
        await change(() => placement.leave(state));
      }
    },
  };
};
