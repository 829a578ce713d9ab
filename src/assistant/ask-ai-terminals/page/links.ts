/*
 * Brings the link of a resource from wherever it was clicked to the details panel in the
 * application window. A click in a terminal and the "/resource" route of the protocol router end
 * in the same function, which sends the link over a request channel. The listener at the other end
 * is registered for the application window and hands the link to the panel.
 */
import { openKubeDetailsPanelByHrefInjectionToken } from "#assistant/links/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { ostrelProtocolRouterInjectionToken } from "#shell/url-router/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  isApplicationWindow,
  requestFromWindowInjectionToken,
  thisWindowIdInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { getTerminalLinkHandlerInjectable } from "#terminal/general-terminals/declaring/contracts.ts";

// Tools write the addresses of resources: "ostrel://app/resource?clusterId=…&kind=Pod&name=web-1…"

export const askAiLinkHandlerKind = "ask-ai";

const openLinkChannel = getRequestChannel<string>("open-link-of-ask-ai");

/** Details are shown in the application window alone. */
export const openLinkOfAskAiInjectable = make(
  "open-link-of-ask-ai",
  (di) => async (link: string) => {
    try {
      // From another window, the application window is shown first and waited for, so that the
      // request is sent only after that.
      if (!isApplicationWindow(di.inject(thisWindowIdInjectionToken))) {
        await di.inject(showApplicationWindowInjectionToken)();
      }

      await di.inject(requestFromWindowInjectionToken)(applicationWindowId, openLinkChannel, link);
    } catch (error) {
      // Only the first registered notifier is used. Where there is none, the optional call does
      // nothing, and a failed request still does not reject for the caller.
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(error as Error);
    }
  },
);

export const openLinkOfAskAiListener = getWindowRequestListenerInjectableBunch({
  id: "open-link-of-ask-ai",
  channel: openLinkChannel,
  windows: ["application"],
  handler: {
    consumptions: [openKubeDetailsPanelByHrefInjectionToken],
    instantiate: (di) => () => di.inject(openKubeDetailsPanelByHrefInjectionToken)(),
  },
});

export const askAiTerminalLinkHandlerInjectable = getTerminalLinkHandlerInjectable({
  kind: askAiLinkHandlerKind,
  instantiate: (di) => (link) => di.inject(openLinkOfAskAiInjectable)()(link),
});

/** Terminals outside the application have the system open what the user clicks. */
export const routeOfResourceLinks = getInstantInjectableBunch({
  id: "route-of-resource-links",
  windows: ["application"],
  run: {
    consumptions: [ostrelProtocolRouterInjectionToken],
    instantiate: (di) => () => () => {
      const router = di.inject(ostrelProtocolRouterInjectionToken)();
      const open = di.inject(openLinkOfAskAiInjectable)();
      router.addInternalHandler("/resource", ({ search }) =>
        open(`ostrel://app/resource?${new URLSearchParams(search)}`),
      );

      // Takes the route away again, and so must name the same path as the handler added above.
      return () => router.removeInternalHandler("/resource");
    },
  },
});
