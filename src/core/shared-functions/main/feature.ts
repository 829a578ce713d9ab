/*
 * Registers what answers the calls and streams of windows, along with the overrides for tests, and
 * names the application and messaging features as its dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as answerWindows from "./answer-windows.ts";
import * as substitutes from "./substitutes.ts";

/** Lets windows call what main implements. */
export const sharedFunctionsMainFeature = getFeature({
  id: "shared-functions-main",
  register: (di) => registerInjectablesFromModules(di, [answerWindows, substitutes]),
  dependencies: [applicationFeature, messagingFeature],
});
