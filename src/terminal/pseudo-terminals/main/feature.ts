import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as spawnPty from "./spawn-pty.ts";

export const pseudoTerminalsFeature = getFeature({
  id: "pseudo-terminals",
  register: (di) => registerInjectablesFromModules(di, [spawnPty]),
  dependencies: [],
});
