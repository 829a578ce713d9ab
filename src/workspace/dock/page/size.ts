/*
 * Measures the element of a dock and tells others when its size changes. An instance for each dock
 * id holds the element and the callbacks, and the injectables at the end hand out single functions
 * of that same instance. So bounds and maximal height are those of the element that the ref
 * `measure` was last given, and callbacks can be added before there is one.
 */
import type { Ref } from "react";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getBoundsOfDockInjectionToken,
  getMaxHeightInjectionToken,
  measureDockInjectionToken,
  onResizeInjectionToken,
} from "../contracts.ts";

/** What always stays to be seen above a dock, in pixels: tabs, and some of what they show. */
const restForMainView = 160;

/** Follows the size of a dock while it is on the screen. */
export const dockSizeInjectable = getInjectable({
  id: "dock-size",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _dockId) => {
    const callbacks = new Set<() => void>();
    let element: HTMLElement | undefined;

    const measure: Ref<HTMLElement> = (given) => {
      element = given ?? undefined;
      const observer = new ResizeObserver(() => callbacks.forEach((callback) => void callback()));

      if (given) {
        observer.observe(given);
      }

      // React calls this cleanup when the element goes, instead of calling the ref with null. The
      // callbacks stay, so they also hear of an element mounted later.
      return () => {
        observer.disconnect();
        element = undefined;
      };
    };

    /** Some elements around a dock have no box of their own. */
    const getAvailableHeight = () => {
      let around = element?.parentElement;

      // With a parent of 0 and a grandparent of 800 pixels, the height is 800 and `getMaxHeight`
      // gives 640. With no element, or no parent left, the height of the window counts.
      while (around?.clientHeight === 0) {
        around = around.parentElement;
      }

      return around?.clientHeight ?? window.innerHeight;
    };

    return {
      measure,
      getBounds: () => element?.getBoundingClientRect(),
      getMaxHeight: () => getAvailableHeight() - restForMainView,
      onResize: (callback: () => void) => {
        // Wrapped so that one callback added twice makes two entries, and each returned function
        // removes just its own.
        const entry = () => callback();
        callbacks.add(entry);

        return () => callbacks.delete(entry);
      },
    };
  },
});

export const onResizeOfDockInjectable = getInjectable({
  id: "on-resize-of-dock",
  injectionToken: onResizeInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockId) => di.inject(dockSizeInjectable, dockId).onResize,
});

export const measureDockInjectable = getInjectable({
  id: "measure-dock",
  injectionToken: measureDockInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockId) => di.inject(dockSizeInjectable, dockId).measure,
});

export const getMaxHeightOfDockInjectable = getInjectable({
  id: "get-max-height-of-dock",
  injectionToken: getMaxHeightInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockId) => di.inject(dockSizeInjectable, dockId).getMaxHeight,
});

export const getBoundsOfDockInjectable = getInjectable({
  id: "get-bounds-of-dock",
  injectionToken: getBoundsOfDockInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockId) => di.inject(dockSizeInjectable, dockId).getBounds,
});
