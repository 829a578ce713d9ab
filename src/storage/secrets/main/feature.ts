import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as openSecretStore from "./open-secret-store.ts";
import * as substitutes from "./substitutes.ts";

/** Lets main encrypt what it keeps. */
export const secretsMainFeature = getFeature({
  id: "secrets-main",
  register: (di) => registerInjectablesFromModules(di, [openSecretStore, substitutes]),
  dependencies: [varsFeature],
});
