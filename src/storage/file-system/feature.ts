import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";

/** Files and folders, for every process. Main also registers `fsMainFeature`, a window `fsWindowFeature`. */
export const fsFeature = getFeature({
  id: "fs-feature",
  register: (di) => registerInjectablesFromModules(di, [contracts]),
});
