import { observable } from "mobx";
import { expect, it } from "vitest";
import { getOverrideOf, substitute } from "#core/testing/overrides.ts";
import { getMainDiForUnitTesting } from "#core/testing/substitute-containers.ts";
import {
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
  ["ends", false, 1],
  ["keeps the user's other windows", true, 0],
])("%s when its window can't be opened", async (_what, hasOthers, quits) => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [electronWindowMainFeature] });
  di.unoverride(showApplicationWindowInjectable);
  const quit = getOverrideOf(di, requestQuitOfAppInjectable);
  const tell = getOverrideOf(di, showErrorPopupInjectable);
  tell.mockResolvedValue();
  substitute(di, hasVisibleWindowsInjectable, observable.box(hasOthers) as never);
  substitute(di, applicationWindowInjectionToken, {
    start: async () => {
      throw new Error("no browser");
    },
  } as never);

  await di.inject(showApplicationWindowInjectable)();

  expect(tell).toHaveBeenCalledExactlyOnceWith("Ostrel Error", "no browser");
  expect(quit).toHaveBeenCalledTimes(quits);
});
