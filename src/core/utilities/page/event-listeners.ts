import { addEventListener } from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** `const stop = addWindowEventListener("resize", updateLayout)` */
export const addWindowEventListener = <Type extends keyof WindowEventMap>(
  type: Type,
  handler: (event: WindowEventMap[Type]) => unknown,
): Disposer => addEventListener(window, type, handler as (event: Event) => unknown);

/** `const stop = addElementEventListener(list, "scroll", loadMore)` */
export const addElementEventListener = <Type extends keyof HTMLElementEventMap>(
  element: Element,
  type: Type,
  handler: (event: HTMLElementEventMap[Type]) => unknown,
): Disposer => addEventListener(element, type, handler as (event: Event) => unknown);
