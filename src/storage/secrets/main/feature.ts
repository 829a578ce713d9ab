import { getFeature } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { openSecretStoreInjectable } from "./open-secret-store.ts";

/** Lets main encrypt what it keeps. */
export const secretsMainFeature = getFeature({
  id: "secrets-main",
  register: (di) => di.register(openSecretStoreInjectable),
  dependencies: [varsFeature],
});
