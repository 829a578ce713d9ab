import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { hotbarToggleChannel } from "../contracts.ts";
import { hotbarInjectable } from "./state.ts";

export const toggleHotbarListenerInjectable = getMessageChannelListenerInjectable({
  id: "toggle-hotbar",
  channel: hotbarToggleChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => di.inject(hotbarInjectable).toggle,
});
