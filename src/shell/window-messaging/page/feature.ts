/*
 * Registers what a window itself needs to speak with others through main. Incoming envelopes enter
 * through one listener, which hands them to the modules that answer requests, provide values or
 * hold followed values; outgoing questions use request channels. The request module is the same
 * one that the main feature registers.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as requestFromWindow from "../request-from-window.ts";
import * as askWindows from "./ask-windows.ts";
import * as followValues from "./follow-values.ts";
import * as provideValues from "./provide-values.ts";
import * as receiveEnvelopes from "./receive-envelopes.ts";
import * as thisWindow from "./this-window.ts";

/** Lets this window speak with others. */
export const windowMessagingRendererFeature = getFeature({
  id: "window-messaging-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [
      askWindows,
      followValues,
      provideValues,
      receiveEnvelopes,
      requestFromWindow,
      thisWindow,
    ]),
  dependencies: [computedChannelFeature, messagingFeature, utilityFeature],
});
