/*
 * Provides the page's zoom factor as a reactive value, read at the start and again on every resize
 * of the page.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { readZoomFactor } from "#desktop/page/zoom-factor.ts";
import { pageZoomFactorReactiveInjectionToken } from "../contracts.ts";

export const pageZoomFactorReactiveInjectable = getInjectable({
  id: "page-zoom-factor-reactive",
  injectionToken: pageZoomFactorReactiveInjectionToken,
  causesSideEffects: true,
  instantiate: () => {
    const factor = observable.box(readZoomFactor());
    addEventListener("resize", () => runInAction(() => factor.set(readZoomFactor())));

    // A computed without a setter lets others observe the factor but not change it.
    return computed(() => factor.get());
  },
});
