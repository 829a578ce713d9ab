/*
 * Registers the function that asks main, and names as dependencies the features for utilities and
 * for messaging with which it does so.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { askMainInjectable } from "./ask-main.ts";

/** Lets a window call what main implements. */
export const sharedFunctionsWindowFeature = getFeature({
  id: "shared-functions-window",
  register: (di) => di.register(askMainInjectable),
  dependencies: [utilityFeature, messagingFeature],
});
