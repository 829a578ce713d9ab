/*
 * Divides the injectables for persisted state into two features. The first is what other features
 * build on to persist something; the second depends on it and adds what ties local states to the
 * values that main holds, along with messaging.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import * as askMain from "./ask-main.ts";
import * as boundStates from "./bound-states.ts";
import * as exclusiveWork from "./exclusive-work.ts";
import * as getPersisted from "./get-persisted.ts";
import * as lockSubstitutes from "./lock-substitutes.ts";
import * as persist from "./persist.ts";
import * as substitutes from "./substitutes.ts";

/** The services for features that persist something. */
export const persistedStateFeature = getFeature({
  id: "persisted-state",
  // `getPersisted` is not registered here but by the private feature below, so this one alone does
  // not bring it.
  register: (di) => registerInjectablesFromModules(di, [persist, substitutes]),
});

/** The services by which the local states of every process follow main's. */
export const persistedStatePrivateFeature = getFeature({
  id: "persisted-state-private",
  register: (di) =>
    registerInjectablesFromModules(di, [
      askMain,
      boundStates,
      exclusiveWork,
      getPersisted,
      lockSubstitutes,
    ]),
  dependencies: [persistedStateFeature, messagingFeature, utilityFeature],
});
