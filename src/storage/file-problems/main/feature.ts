import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as fileProblems from "./file-problems.ts";

/** Gathers what goes wrong with the files that the application keeps. */
export const fileProblemsMainFeature = getFeature({
  id: "file-problems-main",
  register: (di) => registerInjectablesFromModules(di, [fileProblems]),
  dependencies: [computedChannelFeature],
});
