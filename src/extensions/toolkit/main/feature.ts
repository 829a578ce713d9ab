import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { httpServerFeature } from "#core/http-server/main/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as registry from "./registry.ts";
import * as substitutes from "./substitutes.ts";

/** Serves npm the packages that extensions are built with. */
export const extensionToolkitMainFeature = getFeature({
  id: "extension-toolkit-main",
  register: (di) => registerInjectablesFromModules(di, [registry, substitutes]),
  dependencies: [appPathsFeature, httpServerFeature, varsFeature],
});
