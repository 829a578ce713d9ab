/*
 * Shows content beside an element, at a place worked out by `useFloating`. The wrapper gives the
 * hook the element as its reference, and `content` receives the style and the reference for what
 * floats. The result is drawn into `document.body`, outside the element's own ancestors.
 */
import type { CSSProperties, ReactNode, Ref } from "react";
import { createPortal } from "react-dom";
import { type Placement, useFloating } from "../floating.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";

type Floating = {
  /** "bottom" unless given. */
  readonly position?: Placement | undefined;
  /** Draws an element with this style and reference, or nothing while it is not to be seen. */
  readonly content: (props: {
    readonly floatingStyles: CSSProperties;
    readonly contentRef: Ref<HTMLDivElement>;
  }) => ReactNode;
};

const FloatingWrapperComponent = ({
  floating: { position = "bottom", content },
  contributeRef,
  children,
}: WrapperProps & { readonly floating: Floating }) => {
  const { refs, floatingStyles } = useFloating(position);
  contributeRef(refs.setReference);
  // Called as a function in each render, not mounted as a component, so a hook used inside would
  // belong to this wrapper.
  const floatingContent = content({ floatingStyles, contentRef: refs.setFloating });

  return (
    <>
      {children}
      {floatingContent && createPortal(floatingContent, document.body)}
    </>
  );
};

export const floatingPlugin = getPlugin({
  props: ["$floating"],
  getChanges: ({ $floating }: { readonly $floating: Floating }) => ({
    wrapper: getWrapper(FloatingWrapperComponent, { floating: $floating }),
  }),
});
