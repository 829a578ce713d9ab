/*
 * Sends main's verdicts on addresses to a page and checks when the user hears of an unknown
 * action. That takes a miss on both sides.
 */
import { expect, it } from "vitest";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { ostrelProtocolInternalChannel, ostrelProtocolRouterInjectionToken } from "../contracts.ts";
import { urlRouterRendererFeature } from "./feature.ts";

it("tells the user of addresses that neither main nor the window knows", async () => {
  const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting({
    rendererFeatures: [urlRouterRendererFeature],
  });
  const showInfoNotification = rendererDi.getOverrideOf(showInfoNotificationInjectionToken);
  const opened: unknown[] = [];
  // Only the window gets a route here. Main's side is given by the attempt in each message.
  rendererDi
    .inject(ostrelProtocolRouterInjectionToken)
    .addInternalHandler("/open/:kind", ({ pathname }) => opened.push(pathname));
  await startApplication();
  const route = (rawUrl: string, attempt: "matched" | "missing") =>
    mainDi.inject(sendMessageToChannelInjectionToken)(ostrelProtocolInternalChannel, {
      rawUrl,
      attempt,
    });

  route("ostrel://app/open/pods", "missing");
  // The window has no route for this one, but main had, so the user is told nothing.
  route("ostrel://app/signed-in", "matched");
  expect(opened).toEqual([{ kind: "pods" }]);
  expect(showInfoNotification).not.toHaveBeenCalled();

  // Neither side has a route, which makes this the one address that leads to a notification.
  route("ostrel://app/other", "missing");
  expect(showInfoNotification).toHaveBeenCalledOnce();
});
