import { join } from "node:path";
import { computed, reaction, when } from "mobx";
import {
  afterApplicationIsLoadedInjectionToken,
  applicationInformationToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import {
  getPathToApplicationInjectable,
  shouldStartHiddenInjectable,
  showTrayIconInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { logDebugInjectionToken } from "#core/logging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { maybeGet } from "#core/utilities/reactive/reactive.ts";
import {
  applicationWindowInjectionToken,
  showApplicationWindowInjectionToken,
} from "#shell/windows/main/contracts.ts";
import { type TrayMenuItem, trayMenuItemInjectionToken } from "../contracts.ts";
import { type ResolvedTrayMenuItem, toTrayMenuOptions } from "./menu-options.ts";

const resolve = (item: TrayMenuItem): ResolvedTrayMenuItem =>
  item.separator
    ? item
    : {
        ...item,
        label: maybeGet(item.label),
        enabled: maybeGet(item.enabled ?? true),
        tooltip: maybeGet(item.tooltip),
      };

/** The tray's menu, as features and their items change. */
export const trayMenuInjectable = make("tray-menu", (di) => {
  const items = di.inject(computedInjectManyInjectionToken)(trayMenuItemInjectionToken);

  return computed(() =>
    toTrayMenuOptions(
      orderByOrderNumber(items.get())
        .filter(({ visible = true }) => maybeGet(visible))
        .map(resolve),
    ),
  );
});

const images = ["trayIcon.png", "trayIcon@2x.png", "trayIcon@3x.png", "trayIcon@4x.png"];

/** A feature that comes or goes changes many items at once. */
const timeToGatherChanges = 100;

export const tray = getTemporalStartableStoppable({
  id: "tray",
  getStartAndGetStopper: (di) => () => {
    const { name, productName } = di.inject(applicationInformationToken);
    const imagesFolder = join(di.inject(getPathToApplicationInjectable)(), "static", "tray");
    const startsHidden = di.inject(shouldStartHiddenInjectable)();
    const window = di.inject(applicationWindowInjectionToken);
    const menu = di.inject(trayMenuInjectable);
    const stop = disposer();

    const show = () => {
      const icon = di.inject(showTrayIconInjectable)({
        id: name,
        title: productName,
        images: images.map((image) => join(imagesFolder, image)),
        onClick: () => void di.inject(showApplicationWindowInjectionToken)(),
        onMissing: ({ message }) =>
          di.inject(logDebugInjectionToken)(`[TRAY]: there is no icon in the tray: ${message}`),
      });

      stop.push(
        icon.remove,
        reaction(() => menu.get(), icon.setMenu, {
          fireImmediately: true,
          delay: timeToGatherChanges,
        }),
      );
    };

    // What the icon takes must not hold up the first window.
    stop.push(when(() => startsHidden || window.isVisible.get(), show));

    return stop;
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onQuitOfBackEndInjectionToken,
});
