import { observable } from "mobx";
import { expect, it } from "vitest";
import { getOverrideOf, substitute } from "#core/testing/overrides.ts";
import { getMainDiForUnitTesting } from "#core/testing/substitute-containers.ts";
import {
  desktopInjectionToken,
  requestQuitOfAppInjectable,
  showErrorPopupInjectable,
} from "#shell/desktop-shell/main/contracts.ts";
import {
  hasVisibleWindowsInjectable,
  showApplicationWindowInjectable,
} from "./application-window.ts";
import { applicationWindowInjectionToken } from "./contracts.ts";
import { electronWindowMainFeature } from "./feature.ts";

it.each([
  ["ends", { hasOthers: false, isEnding: false }, { popups: 1, quits: 1 }],
  ["keeps the user's other windows", { hasOthers: true, isEnding: false }, { popups: 1, quits: 0 }],
  ["says nothing while it ends", { hasOthers: false, isEnding: true }, { popups: 0, quits: 0 }],
])("%s when its window can't be opened", async (_what, { hasOthers, isEnding }, expected) => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [electronWindowMainFeature] });
  di.unoverride(showApplicationWindowInjectable);
  const quit = getOverrideOf(di, requestQuitOfAppInjectable);
  const tell = getOverrideOf(di, showErrorPopupInjectable);
  tell.mockResolvedValue();
  substitute(di, desktopInjectionToken, { isEnding: () => isEnding } as never);
  substitute(di, hasVisibleWindowsInjectable, observable.box(hasOthers) as never);
  substitute(di, applicationWindowInjectionToken, {
    start: async () => {
      throw new Error("no browser");
    },
  } as never);

  await di.inject(showApplicationWindowInjectable)();

  expect(tell.mock.calls).toEqual(Array(expected.popups).fill(["Ostrel Error", "no browser"]));
  expect(quit).toHaveBeenCalledTimes(expected.quits);
});
