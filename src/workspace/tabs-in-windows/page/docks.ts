/*
 * Forwards the wish to bring a dock to the front from a sub-window to the application window. Both
 * sides use the same token: in a sub-window it stands for the forwarder here, while the listener
 * calls what the application window has under it.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { bringDockToFrontInjectionToken } from "#workspace/dock/contracts.ts";

// Windows of tabs have no docks. What they open there is shown in the application window.

const bringDockToFrontChannel = getRequestChannel<string>("bring-dock-to-front");

export const bringDockOfApplicationWindowToFrontInjectable = getInjectable({
  id: "bring-dock-of-application-window-to-front",
  injectionToken: bringDockToFrontInjectionToken,
  tags: [subWindowOnly],
  // The application window is shown first and asked afterwards, so the dock comes up in a window
  // that can be seen. If showing it fails, no request is sent.
  instantiate: (di) => async (clusterId) => {
    await di.inject(showApplicationWindowInjectionToken)();
    await di.inject(requestFromWindowInjectionToken)(
      applicationWindowId,
      bringDockToFrontChannel,
      clusterId,
    );
  },
});

export const bringDockToFrontListener = getWindowRequestListenerInjectableBunch({
  id: "bring-dock-to-front",
  channel: bringDockToFrontChannel,
  windows: ["application"],
  handler: {
    consumptions: [bringDockToFrontInjectionToken],
    // The lookup is optional: where nothing implements the token, the request ends without an
    // error.
    instantiate: (di) => () => async (clusterId) => {
      await di.injectMaybe(bringDockToFrontInjectionToken)()?.(clusterId);
    },
  },
});
