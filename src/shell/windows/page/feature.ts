import { computed } from "mobx";
import { getFeature } from "#core/container/features/feature.ts";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { pageZoomFactorReactiveInjectable } from "./page-zoom-factor.ts";

export const windowZoomFeature = getFeature({
  id: "window-zoom",
  register: (di) =>
    di.register(
      pageZoomFactorReactiveInjectable,
      getTestUtilRunnableForOverrides({
        globalOverrides: [
          getGlobalOverride(pageZoomFactorReactiveInjectable, () => computed(() => 1)),
        ],
      }),
    ),
});
