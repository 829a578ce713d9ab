import {
  autoUpdate,
  flip,
  offset,
  type Placement,
  shift,
  useFloating as usePosition,
} from "@floating-ui/react-dom";

export type { Placement };

const distanceInPixels = 8;

/** Keeps an element beside another one, where there is room for it. */
export const useFloating = (placement: Placement, reference?: Element | null) =>
  usePosition<Element>({
    placement,
    strategy: "fixed",
    middleware: [flip(), offset(distanceInPixels), shift()],
    whileElementsMounted: autoUpdate,
    ...(reference !== undefined && { elements: { reference } }),
  });
