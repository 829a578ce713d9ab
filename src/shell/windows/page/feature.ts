import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as pageZoomFactor from "./page-zoom-factor.ts";
import * as substitutes from "./substitutes.ts";

export const windowZoomFeature = getFeature({
  id: "window-zoom",
  register: (di) => registerInjectablesFromModules(di, [pageZoomFactor, substitutes]),
});
