/*
 * Shows the tray icon and keeps its images and menu in step with what features contribute. The
 * menu is a computed value over all contributed items, and reactions push it and the images to the
 * icon whenever they change. The icon appears only once the window is visible, or at once if the
 * application starts hidden. Everything that has to be undone is collected in one disposer, which
 * is handed back as the stopper.
 */
import { join } from "node:path";
import { comparer, computed, reaction, when } from "mobx";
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
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import {
  type TrayMenuItem,
  trayImageInjectionToken,
  trayMenuItemInjectionToken,
} from "../contracts.ts";
import { type ResolvedTrayMenuItem, toTrayMenuOptions } from "./menu-options.ts";

/**
 * Reads the current value of each reactive part. It runs inside the computed menu, so a change to
 * any label, tooltip or enabled state leads to a new menu. Items that don't say whether they are
 * enabled are.
 */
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

  // Sorting comes first because the menu keeps the order of its items. Hiding an item also removes
  // those below it, as they no longer have a parent in the list.
  return computed(() =>
    toTrayMenuOptions(
      orderByOrderNumber(items.get())
        .filter(({ visible = true }) => maybeGet(visible))
        .map(resolve),
    ),
  );
});

const scales = ["", "@2x", "@3x", "@4x"];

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
    const images = di.inject(computedInjectManyInjectionToken)(trayImageInjectionToken);
    const stop = disposer();

    // The first contributed image that has a name at the moment wins, and "trayIcon" fills in when
    // none has. The inner `name` is the image's, not the application's.
    const getImages = () => {
      const name =
        images
          .get()
          .find((image) => image.get())
          ?.get() ?? "trayIcon";

      return scales.map((scale) => join(imagesFolder, `${name}${scale}.png`));
    };

    const show = () => {
      // The images are passed here since their reaction below reports later changes only.
      const icon = di.inject(showTrayIconInjectable)({
        id: name,
        title: productName,
        images: getImages(),
        onClick: () => void di.inject(showApplicationWindowInjectionToken)(),
        onMissing: ({ message }) =>
          di.inject(logDebugInjectionToken)(`[TRAY]: there is no icon in the tray: ${message}`),
      });

      // getImages builds a new array each time, so only comparing by structure tells whether
      // anything changed. The first menu is set immediately, while later changes wait 100 ms and
      // arrive as one: a feature that adds five items in that time causes a single update.
      stop.push(
        icon.remove,
        reaction(getImages, icon.setImages, { equals: comparer.structural }),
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
