import type { Dispatch, ReactNode, Ref, SetStateAction } from "react";
import type { Contributions } from "./contributions.ts";
import type { Props, Refs } from "./plugin.ts";
import type { ApplyPlugins, PropsFromPlugins } from "./props-from-plugins.ts";
import { createReactiveRendering, type ReactiveRendering } from "./reactive-rendering.ts";
import { createReferences, type References } from "./references.ts";
import { areSameForPlugins } from "./same-props.ts";

/** What the elements of all tags have in common. */
export type AnyElementProps = Props & {
  readonly ref?: Ref<HTMLElement> | undefined;
  readonly $ref?: Refs<HTMLElement>;
  readonly children?: ReactNode;
};

/** What is kept for an element as long as it is there. Most elements need only the first two. */
export type ElementState = {
  given?: Props;
  result?: PropsFromPlugins | undefined;
  rendering?: ReactiveRendering;
  references?: References;
  contributions?: Contributions;
};

/** What plugins make of the props, remembered until those change, or what was observed for them. */
export const getPropsFor = (
  element: ElementState,
  given: Props,
  applyPlugins: ApplyPlugins,
  setElement: Dispatch<SetStateAction<ElementState>>,
): PropsFromPlugins => {
  if (
    element.result &&
    element.given &&
    element.rendering?.isCurrent() !== false &&
    areSameForPlugins(element.given, given)
  ) {
    return element.result;
  }

  element.given = given;
  element.result = element.rendering ? undefined : applyPlugins(given);

  if (!element.result) {
    // React renders an element again when its state is another record.
    element.rendering ??= createReactiveRendering(() => setElement((same) => ({ ...same })));
    const { states, track } = element.rendering;
    element.result = track(() => applyPlugins(given, states));
  }

  return element.result;
};

/** The one reference for React, on behalf of all that want the element. */
export const getRefFor = (
  element: ElementState,
  { ref, $ref }: AnyElementProps,
  refs: readonly Ref<HTMLElement>[],
): Ref<HTMLElement> | undefined => {
  if (!$ref && refs.length === 0 && !element.rendering) {
    return ref;
  }

  element.references ??= createReferences();
  element.references.setRefs([ref, $ref, refs, element.rendering?.ref]);

  return element.references.setElement;
};
