import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as history from "./history.ts";

/** Remembers where the user has been in a window. */
export const historyFeature = getFeature({
  id: "history",
  register: (di) => registerInjectablesFromModules(di, [history]),
});
