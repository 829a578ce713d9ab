import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import * as closing from "./closing.ts";
import * as disposerState from "./disposer-state.ts";
import * as registering from "./registering.ts";
import * as substitutes from "./substitutes.ts";
import * as timeToLive from "./time-to-live.ts";

/** Lets the close of the application end, and wait for, what is under way in the process. */
export const withAutoDisposeFeature = getFeature({
  id: "with-auto-dispose",
  register: (di) =>
    registerInjectablesFromModules(di, [
      closing,
      disposerState,
      registering,
      substitutes,
      timeToLive,
    ]),
  dependencies: [applicationFeature],
});
