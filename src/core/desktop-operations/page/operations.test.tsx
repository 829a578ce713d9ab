/*
 * Checks that operations used directly as click handlers reach main as calls of shared functions,
 * without the click event among their arguments. Both go through the same request function, whose
 * second argument holds the id of the function and its arguments.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import {
  bringApplicationToFrontInjectionToken,
  requestRestartOfAppInjectionToken,
} from "../contracts.ts";
import { electronRendererFeature } from "./feature.ts";

it("keeps to itself the events of buttons that call what main does", () => {
  const di = createContainer("window");
  registerFeature(di, electronRendererFeature);
  const request = getOverrideOf(di, requestFromChannelInjectionToken);
  // Both calls get an answer without a value, as no main process is there to reply.
  request.mockResolvedValue({ value: undefined });
  const button = document.createElement("button");

  for (const operation of [
    bringApplicationToFrontInjectionToken,
    requestRestartOfAppInjectionToken,
  ]) {
    button.onclick = di.inject(operation);
    button.click();
  }

  // `toMatchObject` allows further fields in a call, but arrays must agree in length, so an event
  // in `args` would fail the test.
  expect(request.mock.calls.map(([, call]) => call)).toMatchObject([
    { functionId: "bring-application-to-front", args: [] },
    { functionId: "request-restart-of-app-injection-token", args: [] },
  ]);
});
