/*
 * Adds to the shared messaging what main needs: its transport, the broker between windows, and the
 * answers that pages get at their start.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "../feature.ts";
import * as broker from "./broker.ts";
import * as firstAnswers from "./first-answers.ts";
import * as transport from "./transport.ts";

export const messagingFeatureForMain = getFeature({
  id: "messaging-for-main",
  register: (di) => registerInjectablesFromModules(di, [broker, firstAnswers, transport]),
  dependencies: [messagingFeature],
});
