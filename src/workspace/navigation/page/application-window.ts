/*
 * Lets a window hand a navigation over to the application window. One half shows that window and
 * sends it the kind and params, the other half listens there, finds the target by its kind and
 * performs the navigation.
 */
import { make } from "#core/container/injectable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { navigationTargetInjectionToken, performNavigationInjectionToken } from "../contracts.ts";

// Some places can be shown in the application window only. Others ask it to go there.

const navigationInApplicationWindowChannel = getRequestChannel<Place>(
  "navigation-in-application-window",
);

export const navigateInApplicationWindowInjectable = make(
  "navigate-in-application-window",
  (di) => async (kind: string, params: unknown) => {
    // The window is shown before the request is sent, and a failure here means that nothing is
    // sent.
    await di.inject(showApplicationWindowInjectionToken)();
    await di.inject(requestFromWindowInjectionToken)(
      applicationWindowId,
      navigationInApplicationWindowChannel,
      { kind, params },
    );
  },
);

export const navigationInApplicationWindowListenerBunch = getWindowRequestListenerInjectableBunch({
  id: "navigation-in-application-window",
  channel: navigationInApplicationWindowChannel,
  windows: ["application"],
  handler: {
    consumptions: [navigationTargetInjectionToken, performNavigationInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ kind, params }) => {
        // The target is not part of the message, so it is looked up again on this side. With
        // several targets of one kind, the first wins.
        const [target] = di.injectMany(navigationTargetInjectionToken.for(kind))();

        if (!target) {
          throw new Error(
            `Tried to navigate to a place of kind "${kind}", but no such kind is declared.`,
          );
        }

        // Awaited, so a failed navigation fails the handler too.
        await di.inject(performNavigationInjectionToken)()({ kind, params, target });
      },
  },
});
