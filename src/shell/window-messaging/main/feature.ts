/*
 * Registers the main side of window messaging in the container as one feature. Its modules find
 * each other through that container: the relays deliver through the module that knows the open
 * windows, and another module cleans up the relays' shared maps when a page goes. The three
 * dependencies bring in the lifecycle, computed channels and messaging.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as requestFromWindow from "../request-from-window.ts";
import * as followWindows from "./follow-windows.ts";
import * as openWindows from "./open-windows.ts";
import * as relayMessages from "./relay-messages.ts";
import * as relayValues from "./relay-values.ts";
import * as speakAsWindow from "./speak-as-window.ts";

/** Carries what windows have to say to each other. */
export const windowMessagingMainFeature = getFeature({
  id: "window-messaging-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      followWindows,
      openWindows,
      relayMessages,
      relayValues,
      requestFromWindow,
      speakAsWindow,
    ]),
  dependencies: [applicationFeature, computedChannelFeature, messagingFeature],
});
