/*
 * Carries out commands of AI tools in the windows of the application and tells which windows there
 * are. A command passes the user's permission, the list of offered commands and the search for its
 * window, in this order, and then waits in the queue of that window. Scripts run apart from those
 * of the page, screenshots go straight to the window, and mouse and keyboard input goes through
 * two wrappers that protect the user's decisions and his keyboard. The listeners at the end
 * connect this to the request channels, and all of them look windows up anew, as these open and
 * close at any time.
 */
import {
  type DrivableWindowRef,
  driveWindowChannel,
  focusDrivableWindowChannel,
  focusedDrivableWindowChannel,
  openDrivableWindowsChannel,
} from "#core/ai-tool-driving/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { isSameDrivableWindow, toDrivableWindowRef } from "../drivable-windows.ts";
import { evaluateApart } from "./evaluate-apart.ts";
import { keepFromDecidingForUser } from "./keep-from-deciding-for-user.ts";
import { leaveKeyboardToUserInjectable } from "./leave-keyboard-to-user.ts";
import { aiToolDrivingOfferedAnywhereInjectable } from "./offered-anywhere.ts";

/**
 * Whatever is not in this list is rejected before a window is even looked for. The type of `run`
 * and the text of the error both derive from it, but a new entry that is neither a script nor a
 * screenshot is treated as input by `run`.
 */
const offeredCommands = [
  "Page.captureScreenshot",
  "Runtime.evaluate",
  "Input.dispatchMouseEvent",
  "Input.dispatchKeyEvent",
  "Input.insertText",
] as const;

type OfferedCommand = (typeof offeredCommands)[number];

const drivingNotOffered =
  "Driving Ostrel is not offered right now: the user has not let AI tools see and drive Ostrel.";

/**
 * The method is any string here, because it comes over a channel. It gets its narrow type only by
 * being found among the offered commands.
 */
type WindowCommand = {
  readonly window: DrivableWindowRef;
  readonly method: string;
  readonly params?: object;
};

type Drivable = { readonly window: DesktopWindow; readonly ref: DrivableWindowRef };

/** The open windows that a user works in. */
export const webContentsOfWindowsInjectable = make(
  "web-contents-of-windows",
  (di) => async (): Promise<readonly Drivable[]> => {
    // All windows are asked for their address at once. One that fails to answer yields an empty
    // address instead of failing the whole list.
    const windows = await Promise.all(
      di
        .inject(desktopInjectionToken)
        .windows.all()
        .map(async (window) => ({
          window,
          // It may be closed meanwhile.
          ref: toDrivableWindowRef(await window.address().catch(() => "")),
        })),
    );

    // Windows whose address names neither the application nor a sub-window drop out here, such as
    // developer tools or one that has just closed.
    return windows.flatMap(({ window, ref }) => (ref ? [{ window, ref }] : []));
  },
);

const describeMissing = (ref: DrivableWindowRef) =>
  ref.kind === "application"
    ? "The application window of Ostrel is not open."
    : `No sub-window of kind "${ref.kindId}" with id "${ref.id}" is open.`;

/**
 * Leaves a window alone that already has the focus.
 */
export const focusOfPagesInjectable = make("ai-tool-driving-focus-of-pages", () => ({
  focus: async (window: DesktopWindow) => {
    if (!window.layout().isFocused) {
      await window.focus();
    }
  },
}));

export const driveWindowInjectable = make("drive-window", (di) => {
  const leaveKeyboardToUser = di.inject(leaveKeyboardToUserInjectable);
  /** Each window does one command after the other. */
  const queues = new WeakMap<DesktopWindow, ReturnType<typeof withConcurrencyLimit>>();

  const run = async (window: DesktopWindow, method: OfferedCommand, params: object) => {
    if (method === "Runtime.evaluate") {
      return evaluateApart(window, params as { readonly expression: string });
    }

    if (method === "Page.captureScreenshot") {
      return window.command(method, params);
    }

    // The order of the two wrappers matters. The outer one marks the page as acted on by a tool,
    // and the listeners that the inner one leaves there go by that mark to tell the tool's keys
    // from the user's. When the outer one refuses at once, the inner one is never called, so no
    // focus moves.
    return keepFromDecidingForUser(window, params, () =>
      leaveKeyboardToUser(window, params, () => window.command(method, params as never)),
    );
  };

  return async ({ window: ref, method, params = {} }: WindowCommand): Promise<unknown> => {
    // Asked for each command, so a change of the user's mind counts from the next one on.
    if (!(await di.inject(aiToolDrivingOfferedAnywhereInjectable)())) {
      throw new Error(drivingNotOffered);
    }

    // `find` rather than `includes`, since it gives back the value with the type that `run` needs.
    const command = offeredCommands.find((offered) => offered === method);

    if (!command) {
      throw new Error(
        `"${method}" is not offered. The commands offered are ${offeredCommands.join(", ")}.`,
      );
    }

    const windows = await di.inject(webContentsOfWindowsInjectable)();
    const drivable = windows.find((each) => isSameDrivableWindow(each.ref, ref));

    if (!drivable) {
      throw new Error(describeMissing(ref));
    }

    const { window } = drivable;
    // No await comes between reading and setting the queue, so two commands that arrive together
    // share one. A press and a release sent right after each other thus reach the window in that
    // order. Being weakly held, the queue doesn't keep a closed window in memory.
    const inTurn = queues.get(window) ?? withConcurrencyLimit(1);
    queues.set(window, inTurn);

    // The limiter wraps the function and returns another one, hence the second call.
    return inTurn(() => run(window, command, params))();
  };
});

export const openDrivableWindowsInjectable = make("open-drivable-windows", (di) => async () => {
  if (!(await di.inject(aiToolDrivingOfferedAnywhereInjectable)())) {
    throw new Error(drivingNotOffered);
  }

  const windows = await di.inject(webContentsOfWindowsInjectable)();

  return windows.map(({ window, ref }) => ({ ref, title: window.layout().title }));
});

export const driveWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: driveWindowChannel,
  getHandler: (di) => di.inject(driveWindowInjectable),
});

export const openDrivableWindowsListenerInjectable = getRequestChannelListenerInjectable({
  channel: openDrivableWindowsChannel,
  getHandler: (di) => di.inject(openDrivableWindowsInjectable),
});

/**
 * Answers with undefined when the focus is in another program or in a window that can't be driven.
 */
export const focusedDrivableWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: focusedDrivableWindowChannel,
  getHandler: (di) => async () => {
    const windows = await di.inject(webContentsOfWindowsInjectable)();

    return windows.find(({ window }) => window.layout().isFocused)?.ref;
  },
});

/**
 * A window that has closed meanwhile is passed over without an error, unlike in
 * `driveWindowInjectable`.
 */
export const focusDrivableWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: focusDrivableWindowChannel,
  getHandler: (di) => async (ref) => {
    const windows = await di.inject(webContentsOfWindowsInjectable)();
    const drivable = windows.find((each) => isSameDrivableWindow(each.ref, ref));

    if (drivable) {
      await di.inject(focusOfPagesInjectable).focus(drivable.window);
    }
  },
});
