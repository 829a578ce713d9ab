/*
 * Checks what happens when the application window fails to open: whether the user is told and
 * whether the application quits. The window is replaced by one whose start rejects, and one
 * further entry among the open windows plays another window that is visible, opening or neither.
 * Popup and quit are overridden, so the test only counts their calls.
 */
import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  requestQuitOfAppInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { connectionEnded } from "#desktop/connection/peer.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { showApplicationWindowInjectable } from "../contracts.ts";
import { applicationWindowInjectionToken } from "./contracts.ts";
import { electronWindowMainFeature } from "./feature.ts";
import { openWindowsInjectable } from "./ostrel-window.ts";

/**
 * Left out, the error is an ordinary one, no other window shows or opens, and the application
 * isn't ending.
 */
type Circumstances = {
  readonly error?: Error;
  readonly other?: "visible" | "opening";
  readonly isEnding?: boolean;
};

it.each<[what: string, Circumstances, expected: { popups: number; quits: number }]>([
  ["ends", {}, { popups: 1, quits: 1 }],
  ["keeps the user's other windows", { other: "visible" }, { popups: 1, quits: 0 }],
  ["waits for another one to open", { other: "opening" }, { popups: 1, quits: 0 }],
  ["says nothing while it ends", { isEnding: true }, { popups: 0, quits: 0 }],
  ["says nothing to who closed it", { error: connectionEnded() }, { popups: 0, quits: 1 }],
])("%s when its window can't be opened", async (_what, circumstances, expected) => {
  const { error = new Error("no browser"), other, isEnding = false } = circumstances;
  const di = getMainDiForUnitTesting({ additionalFeatures: [electronWindowMainFeature] });
  // Unit tests replace this function by default, and here the real one is under test.
  di.unoverride(showApplicationWindowInjectable);
  const quit = getOverrideOf(di, requestQuitOfAppInjectable);
  const tell = getOverrideOf(di, showErrorPopupInjectable);
  tell.mockResolvedValue();
  substitute(di, desktopInjectionToken, { isEnding: () => isEnding } as never);
  const isVisible = observable.box(other === "visible");
  const isStarting = observable.box(other === "opening");
  runInAction(() => di.inject(openWindowsInjectable).add({ isVisible, isStarting } as never));
  substitute(di, applicationWindowInjectionToken, {
    start: async () => {
      throw error;
    },
  } as never);

  const shown = di.inject(showApplicationWindowInjectable)();
  // Lets the failed start get as far as waiting for the other window, which is still starting in
  // the "opening" case.
  await setImmediate();
  // Both change in one action, so whoever waits for the end of the start finds the window visible
  // already. Apart, and in the other order, there would be a moment with no window at all, and a
  // quit.
  runInAction(() => {
    isVisible.set(other !== undefined);
    isStarting.set(false);
  });
  await shown;

  // With no popups expected this is an empty array, so it also checks that none was shown.
  expect(tell.mock.calls).toEqual(Array(expected.popups).fill(["Ostrel Error", "no browser"]));
  expect(quit).toHaveBeenCalledTimes(expected.quits);
});
