import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as permissions from "./permissions.ts";

/** Tells who may do what in a space. */
export const permissionsFeature = getFeature({
  id: "space-permissions",
  register: (di) => registerInjectablesFromModules(di, [permissions]),
});
