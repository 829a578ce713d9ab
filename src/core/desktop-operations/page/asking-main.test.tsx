/*
 * Checks that a click event stays in the page when an operation itself serves as the click
 * handler. The browser passes the event as first argument, so both operations have to drop it
 * before anything goes to main.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import {
  bringApplicationToFrontChannel,
  bringApplicationToFrontInjectionToken,
  requestRestartOfAppChannel,
  requestRestartOfAppInjectionToken,
} from "../contracts.ts";
import { electronRendererFeature } from "./feature.ts";

it("keeps to itself the events of buttons that call what main does", () => {
  const di = createContainer("window");
  registerFeature(di, electronRendererFeature);
  const send = getOverrideOf(di, sendMessageToChannelInjectionToken);
  const request = getOverrideOf(di, requestFromChannelInjectionToken);
  const button = document.createElement("button");

  button.onclick = di.inject(bringApplicationToFrontInjectionToken);
  button.click();
  button.onclick = di.inject(requestRestartOfAppInjectionToken);
  button.click();

  // The match covers the whole argument list: a call with the channel and an event behind it would
  // fail, not just one with a wrong channel.
  expect(send).toHaveBeenCalledExactlyOnceWith(bringApplicationToFrontChannel);
  expect(request).toHaveBeenCalledExactlyOnceWith(requestRestartOfAppChannel);
});
