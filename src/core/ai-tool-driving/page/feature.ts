import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import * as notBeforeSeen from "./not-before-seen.ts";
import * as userInput from "./user-input.ts";

/** Knows when a tool may act without taking the keyboard from a user who types. */
export const userInputFeature = getFeature({
  id: "user-input",
  register: (di) => registerInjectablesFromModules(di, [notBeforeSeen, userInput]),
  dependencies: [timersFeature],
});
