import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";

/** Tells whether a program can be a shell. Main finds out. */
export const shellObstaclesFeature = getFeature({
  id: "shell-obstacles",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
});
