/*
 * Assembles the page side of sub-windows into one feature: it registers the injectables that ask
 * main, follow its list, reopen windows and name the page, and it lists the features that these
 * build on.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { showApplicationWindowInjectable } from "#shell/windows/contracts.ts";
import { thisSubWindowInjectable } from "./contracts.ts";
import * as describeWindows from "./describe-windows.ts";
import * as outOfDateWindow from "./out-of-date-window.tsx";
import * as page from "./page.ts";
import * as reachSubWindows from "./reach-sub-windows.ts";
import * as reopenWindow from "./reopen-window.ts";
import * as thisSubWindow from "./this-sub-window.ts";
import * as windowRecords from "./window-records.ts";

/** Lets a window open and reach sub-windows, and arrange all windows. */
export const subWindowRendererFeature = getFeature({
  id: "sub-window-renderer",
  register: (di) => {
    // Registered one by one, as they come from contracts modules, which are not in the list below.
    di.register(showApplicationWindowInjectable, thisSubWindowInjectable);
    // These modules are passed whole, so another injectable exported from one of them needs no
    // change here. A new module has to be imported above and added to the list.
    registerInjectablesFromModules(di, [
      describeWindows,
      outOfDateWindow,
      page,
      reachSubWindows,
      reopenWindow,
      thisSubWindow,
      windowRecords,
    ]);
  },
  dependencies: [
    applicationFeature,
    computedChannelFeature,
    loggerFeature,
    messagingFeature,
    utilityFeature,
  ],
});
