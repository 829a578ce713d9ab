/*
 * Follows the tray icon through the life of the application, with the desktop's part replaced by
 * mocks. The mocked icon stores whatever images and menu it is given in two variables, and the
 * test reads those after each change. It first waits for the window, then registers a feature that
 * contributes an image and an item, changes both, removes the feature, and finally clicks.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature, registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  requestQuitOfAppInjectable,
  showTrayIconInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import type { TrayMenu } from "#desktop/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { trayImageInjectionToken, trayMenuItemInjectionToken } from "../contracts.ts";
import { trayMainFeature } from "./feature.ts";

it("shows an icon once the window is there, with a menu that follows what is contributed", async () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [trayMainFeature] });
  const isWindowVisible = observable.box(false);
  // Visibility is the one property of the window that this test supplies.
  substitute(di, applicationWindowInjectionToken, { isVisible: isWindowVisible } as never);
  const openWindow = getOverrideOf(di, showApplicationWindowInjectionToken);
  const quit = getOverrideOf(di, requestQuitOfAppInjectable);
  const showIcon = getOverrideOf(di, showTrayIconInjectable);
  let menu: TrayMenu = [];
  let images: readonly string[] = [];
  showIcon.mockReturnValue({
    setImages: (next) => {
      images = next;
    },
    setMenu: (next) => {
      menu = next;
    },
    remove: async () => {},
  });
  const labels = () => menu.map((entry) => (entry.type === "separator" ? "---" : entry.label));
  // Clicks by label, and only on normal entries, since separators have no label.
  const click = (label: string) =>
    menu.forEach((entry) => {
      if (entry.type === "normal" && entry.label === label) {
        entry.click?.();
      }
    });

  await di.inject(startApplicationInjectionToken)();
  // The application has started but its window isn't visible, so the icon has to wait.
  expect(showIcon).not.toHaveBeenCalled();

  runInAction(() => isWindowVisible.set(true));
  // No polling here: the first menu is set at once, and only later ones are delayed.
  expect(labels()).toEqual(["Open Ostrel", "---", "Quit Ostrel"]);

  const label = observable.box("Synchronise");
  const image = observable.box<string | undefined>("trayIconUpdateAvailable");
  const visible = observable.box(true);
  const feature = getFeature({
    id: "some-feature",
    register: (scope) =>
      scope.register(
        getInjectable({
          id: "some-image",
          injectionToken: trayImageInjectionToken,
          // The box itself serves as the contributed reactive value, so setting it changes the
          // image.
          instantiate: () => image,
        }),
        getInjectable({
          id: "some-item",
          injectionToken: trayMenuItemInjectionToken,
          instantiate: () => ({ id: "synchronise", orderNumber: 20, label, visible }),
        }),
      ),
  });
  registerFeature(di, feature);
  // Menu changes are gathered for a while, hence the polling. Order number 20 puts the item
  // between 10 and 90.
  await expect.poll(labels).toEqual(["Open Ostrel", "Synchronise", "---", "Quit Ostrel"]);
  // The first image is the one without a scale suffix.
  expect(images[0]).toMatch("/trayIconUpdateAvailable.png");
  runInAction(() => image.set(undefined));
  // Images aren't delayed, so the usual one is back immediately once the feature has no news.
  expect(images[0]).toMatch("/trayIcon.png");
  runInAction(() => label.set("Synchronising"));
  await expect.poll(labels).toContain("Synchronising");
  runInAction(() => visible.set(false));
  // The hidden item leaves only the two fixed entries and their separator.
  await expect.poll(labels).toHaveLength(3);
  deregisterFeature(di, feature);

  // Forgets earlier calls, so that the counts below cover the clicks alone.
  openWindow.mockClear();
  click("Open Ostrel");
  expect(openWindow).toHaveBeenCalledOnce();
  // Clicking the icon itself, through the handler passed when it was shown, opens the window just
  // like the menu entry.
  showIcon.mock.calls[0]?.[0].onClick();
  expect(openWindow).toHaveBeenCalledTimes(2);
  click("Quit Ostrel");
  expect(quit).toHaveBeenCalledOnce();
});
