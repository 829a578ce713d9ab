import type { IComputedValue } from "mobx";
import { computed } from "mobx";
import { type RefObject, useMemo, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  getHoverableContext,
  type HoverableItem,
  itemBeingHoveredInjectionToken,
} from "./hovered-items.ts";

/**
 * Tells a component whether the pointer is on it. Floating content counts as part of it with the same
 * `$hoverable`:
 *
 *     const { ref, context, componentIsHovered } = useLocalHoverable();
 *
 *     return <Div $ref={ref} $hoverable={context}>{componentIsHovered.get() && <Buttons />}</Div>;
 */
export const useLocalHoverable = <Element extends HTMLElement = HTMLDivElement>(): {
  readonly ref: RefObject<Element | null>;
  readonly context: HoverableItem;
  readonly componentIsHovered: IComputedValue<boolean>;
} => {
  const ref = useRef<Element>(null);
  const getItemBeingHovered = useInject(itemBeingHoveredInjectionToken);

  return useMemo(() => {
    const context = getHoverableContext();
    const hovered = getItemBeingHovered(context);

    return {
      ref,
      context: context.hoverable(ref),
      componentIsHovered: computed(() => hovered.get() !== undefined),
    };
  }, [getItemBeingHovered]);
};
