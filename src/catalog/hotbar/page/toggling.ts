/*
 * Listens on the hotbar's toggle channel, for the application window only, and leads a request to
 * the shared hotbar state.
 */
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import { hotbarToggleChannel } from "../contracts.ts";
import { hotbarInjectable } from "./state.ts";

export const toggleHotbarListener = getWindowRequestListenerInjectableBunch({
  id: "toggle-hotbar",
  channel: hotbarToggleChannel,
  windows: ["application"],
  handler: { instantiate: (di) => () => () => di.inject(hotbarInjectable)().toggle() },
});
