import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as substitutes from "./substitutes.ts";

/** The signed-in user, for features that ask who that is. Where they are tried out by themselves, it is nobody. */
export const signedInUserFeature = getFeature({
  id: "signed-in-user",
  register: (di) => registerInjectablesFromModules(di, [substitutes]),
});
