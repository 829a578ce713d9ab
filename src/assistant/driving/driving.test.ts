/*
 * Checks driving from both ends: the click that is sent over the request channel, the return of
 * the keyboard in the main process, and the plain functions that read addresses and key names. The
 * two tests with a container register just the injectables at work and substitute what these
 * depend on, so no real window is needed. What was sent or focused is collected in an array, whose
 * order and length carry the assertions.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import {
  aiToolDrivingGuidesShownInjectionToken,
  userInputInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { drivingTurnsInjectionToken } from "./contracts.ts";
import { isSameDrivableWindow, toDrivableWindowRef } from "./drivable-windows.ts";
import { leaveKeyboardToUserInjectable } from "./main/leave-keyboard-to-user.ts";
import {
  drivingCuesInjectable,
  terminalPeekInjectable,
  toolPointerInjectable,
} from "./page/cues.ts";
import { driveInjectable } from "./page/drive.ts";
import { toKeyEvent } from "./page/keys.ts";
import { drivingPaceInjectable } from "./preferences.ts";

// The user's stop and the failure of the press come together here, which is the hardest moment for
// the release: the signal is already aborted when it is due.
it("lets the mouse go that a tool holds down when the user stops it", async () => {
  const di = createContainer("window");
  di.register(
    driveInjectable,
    drivingCuesInjectable,
    drivingPaceInjectable,
    terminalPeekInjectable,
    toolPointerInjectable,
  );
  substitute(di, drivingTurnsInjectionToken, { current: computed(() => undefined) } as never);
  substitute(
    di,
    aiToolDrivingGuidesShownInjectionToken,
    computed(() => false),
  );
  // An empty pace is enough: the cues read it only for a click that isn't fast while the guides
  // are shown, and neither holds here.
  substitute(di, drivingPaceInjectable, {} as never);
  substitute(di, userInputInjectionToken, { notice: () => {}, untilPause: async () => {} });
  substitute(di, delayInjectionToken, async () => {});
  const controller = new AbortController();
  const found = { tag: "button", text: "", x: 1, y: 2, rectangle: {} };
  const mouse: string[] = [];
  substitute(di, requestFromChannelInjectionToken, (async (
    _channel: unknown,
    { method, params }: { readonly method: string; readonly params: { readonly type: string } },
  ) => {
    if (method === "Runtime.evaluate") {
      return { result: { value: found } };
    }

    // Noted before the failure below, so a press that fails still counts as sent.
    mouse.push(params.type);

    if (params.type === "mousePressed") {
      controller.abort();
      throw new Error("The window was closed");
    }

    return {};
  }) as never);

  const click = di
    .inject(driveInjectable)
    .click({ kind: "application" }, { text: "Save" }, controller.signal, true);

  await expect(click).rejects.toThrow("The window was closed");
  // The release follows although the press was rejected and the signal aborted. Without it the
  // page would go on as if the button were held down.
  expect(mouse).toEqual(["mouseMoved", "mousePressed", "mouseReleased"]);
  expect(di.inject(toolPointerInjectable).pressingIn.get()).toBeUndefined();
});

it("gives the keyboard back to the window that the user is in", async () => {
  const focused: string[] = [];
  const open = (name: string, isFocused: boolean) => ({
    layout: () => ({ isFocused }),
    focus: async () => focused.push(name),
    command: async () => ({ frameTree: { frame: {} }, result: {} }),
  });
  // The window of the user comes last in `all()` below, so it has to be found by its focus and not
  // by its place. Focus given to the third window would show up as "?".
  const [driven, ofUser, another] = [open("driven", false), open("ofUser", true), open("?", false)];
  const di = createContainer("main");
  di.register(leaveKeyboardToUserInjectable);
  substitute(di, desktopInjectionToken, {
    windows: { all: () => [driven, another, ofUser] },
  } as never);
  const leaveKeyboardToUser = di.inject(leaveKeyboardToUserInjectable);
  const press = (window: object) =>
    leaveKeyboardToUser(window as never, { type: "mousePressed" }, async () => "pressed");

  expect(await press(driven)).toBe("pressed");
  // The press went to a window without focus, so the focused one gets the keyboard back once.
  expect(focused).toEqual(["ofUser"]);
  await press(ofUser);
  // Still one entry: in a window that has the focus itself the input runs directly, and there is
  // nothing to give back.
  expect(focused).toEqual(["ofUser"]);
});

const host = "https://ostrel.localhost:41234";

// Sub-windows need both `kind` and `id` in their query. The empty address counts too, since a
// window that closes while it is asked for its address is taken to have that one.
it.each([
  [`${host}/`, { kind: "application" }],
  [`${host}/index.html`, { kind: "application" }],
  [`${host}/build/sub-window.html?kind=tab&id=1`, { kind: "sub-window", kindId: "tab", id: "1" }],
  [`${host}/build/sub-window.html`, undefined],
  [`${host}/message.html`, undefined],
  ["devtools://devtools/bundled/inspector.html", undefined],
  ["", undefined],
])("takes the page at %j for %j", (address, ref) => {
  expect(toDrivableWindowRef(address)).toEqual(ref);
});

it("tells windows apart", () => {
  const one = { kind: "sub-window", kindId: "tab", id: "1" } as const;

  expect(isSameDrivableWindow(one, { ...one })).toBe(true);
  expect(isSameDrivableWindow(one, { ...one, id: "2" })).toBe(false);
  expect(isSameDrivableWindow(one, { kind: "application" })).toBe(false);
});

// Modifiers add up: Control alone is 2 and Control with Shift is 10, so Shift adds 8. In
// "Control++" the last plus is the key itself, not a separator. Only the properties listed are
// compared, so an event may have more.
it.each([
  ["Enter", { code: "Enter", windowsVirtualKeyCode: 13, modifiers: 0, text: "\r" }],
  ["Control+Shift+K", { key: "K", code: "KeyK", windowsVirtualKeyCode: 75, modifiers: 10 }],
  ["Control++", { key: "+", modifiers: 2 }],
  ["Space", { key: " ", code: "Space", windowsVirtualKeyCode: 32, text: " " }],
])("presses %s", (key, event) => {
  expect(toKeyEvent(key)).toMatchObject(event);
});

it("knows no such keys", () => {
  expect(["Nowhere", "Hyper+A", ""].map(toKeyEvent)).toEqual([undefined, undefined, undefined]);
});
