import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import * as folders from "./folders.ts";

/** Names the application's folders. The process tells where they are: its own feature here does. */
export const appPathsFeature = getFeature({
  id: "app-paths",
  register: (di) => registerInjectablesFromModules(di, [folders]),
  dependencies: [varsFeature, utilityFeature],
});
