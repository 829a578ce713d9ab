import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as substitutes from "./substitutes.ts";

/** For features that ask who is signed in. Where they are tried out by themselves, nobody is. */
export const signedInUserFeature = getFeature({
  id: "signed-in-user",
  register: (di) => registerInjectablesFromModules(di, [substitutes]),
});
