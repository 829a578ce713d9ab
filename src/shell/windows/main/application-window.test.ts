import { observable } from "mobx";
import { expect, it } from "vitest";
import {
  desktopInjectionToken,
  requestQuitOfAppInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-shell/main/contracts.ts";
import { connectionEnded } from "#desktop/connection/peer.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  hasVisibleWindowsInjectable,
  showApplicationWindowInjectable,
} from "./application-window.ts";
import { applicationWindowInjectionToken } from "./contracts.ts";
import { electronWindowMainFeature } from "./feature.ts";

type Circumstances = {
  readonly error?: Error;
  readonly hasOthers?: boolean;
  readonly isEnding?: boolean;
};

it.each<[what: string, Circumstances, expected: { popups: number; quits: number }]>([
  ["ends", {}, { popups: 1, quits: 1 }],
  ["keeps the user's other windows", { hasOthers: true }, { popups: 1, quits: 0 }],
  ["says nothing while it ends", { isEnding: true }, { popups: 0, quits: 0 }],
  ["says nothing to who closed it", { error: connectionEnded() }, { popups: 0, quits: 1 }],
])("%s when its window can't be opened", async (_what, circumstances, expected) => {
  const { error = new Error("no browser"), hasOthers = false, isEnding = false } = circumstances;
  const di = getMainDiForUnitTesting({ additionalFeatures: [electronWindowMainFeature] });
  di.unoverride(showApplicationWindowInjectable);
  const quit = getOverrideOf(di, requestQuitOfAppInjectable);
  const tell = getOverrideOf(di, showErrorPopupInjectable);
  tell.mockResolvedValue();
  substitute(di, desktopInjectionToken, { isEnding: () => isEnding } as never);
  substitute(di, hasVisibleWindowsInjectable, observable.box(hasOthers) as never);
  substitute(di, applicationWindowInjectionToken, {
    start: async () => {
      throw error;
    },
  } as never);

  await di.inject(showApplicationWindowInjectable)();

  expect(tell.mock.calls).toEqual(Array(expected.popups).fill(["Ostrel Error", "no browser"]));
  expect(quit).toHaveBeenCalledTimes(expected.quits);
});
