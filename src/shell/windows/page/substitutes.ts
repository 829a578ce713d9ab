/*
 * Fixes the zoom factor at 1 in tests, so that they neither read the real one nor listen for
 * resizing.
 */
import { computed } from "mobx";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { pageZoomFactorReactiveInjectable } from "./page-zoom-factor.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(pageZoomFactorReactiveInjectable, () => computed(() => 1))],
});
