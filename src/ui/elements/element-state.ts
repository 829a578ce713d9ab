import { isObservable } from "mobx";
import type { Dispatch, ReactNode, Ref, SetStateAction } from "react";
import { isObject } from "#core/utilities/values/defined.ts";
import type { Contributions } from "./contributions.ts";
import type { Props, Refs } from "./plugin.ts";
import type { ApplyPlugins, PropsFromPlugins } from "./props-from-plugins.ts";
import { createReactiveRendering, type ReactiveRendering } from "./reactive-rendering.ts";
import { createReferences, type References } from "./references.ts";

/** The props that the elements of all tags have in common. */
export type AnyElementProps = Props & {
  readonly ref?: Ref<HTMLElement> | undefined;
  readonly $ref?: Refs<HTMLElement>;
  readonly children?: ReactNode;
};

/** The state of an element, kept as long as it is there. Most elements need none of it. */
export type ElementState = {
  rendering?: ReactiveRendering;
  references?: References;
  contributions?: Contributions;
};

/** Whether a prop is a record or list that may change while the element is given the same one. */
const hasObservable = (props: Props): boolean => {
  for (const name in props) {
    const value = props[name];

    if (name !== "children" && isObject(value) && isObservable(value)) {
      return true;
    }
  }

  return false;
};

/** The props as plugins have made them. */
export const getPropsFor = (
  element: ElementState,
  given: Props,
  applyPlugins: ApplyPlugins,
  setElement: Dispatch<SetStateAction<ElementState>>,
): PropsFromPlugins => {
  const result = element.rendering || hasObservable(given) ? undefined : applyPlugins(given);

  if (result) {
    return result;
  }

  // React renders an element again when its state is another record.
  element.rendering ??= createReactiveRendering(() => setElement((same) => ({ ...same })));
  const { states, track } = element.rendering;

  return track(() => applyPlugins(given, states));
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
