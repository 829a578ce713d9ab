import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import * as servePages from "./serve-pages.ts";

/** Serves the pages that scripts of strangers run in. */
export const strangersFramesMainFeature = getFeature({
  id: "strangers-frames-main",
  register: (di) => registerInjectablesFromModules(di, [servePages]),
  dependencies: [applicationFeature, electronMainFeature],
});
