import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { askForChangeInjectable } from "./ask-main.ts";
import * as boundStates from "./bound-states.ts";
import * as exclusiveWork from "./exclusive-work.ts";
import * as getPersisted from "./get-persisted.ts";
import { persistInjectable } from "./persist.ts";
import { lockSubstituteInjectable, testUtilRunnableInjectable } from "./substitutes.ts";

/** For features that persist something. */
export const persistedStateFeature = getFeature({
  id: "persisted-state",
  register: (di) => di.register(persistInjectable, testUtilRunnableInjectable),
});

/** What every process has, for its local states to follow main's. */
export const persistedStatePrivateFeature = getFeature({
  id: "persisted-state-private",
  register: (di) => {
    registerInjectablesFromModules(di, [boundStates, exclusiveWork, getPersisted]);
    di.register(askForChangeInjectable, lockSubstituteInjectable);
  },
  dependencies: [persistedStateFeature, messagingFeature, utilityFeature],
});
