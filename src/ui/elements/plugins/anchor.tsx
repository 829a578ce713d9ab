/*
 * Places an element at another one or at a point of the window, and lets an element serve as such
 * an anchor. The plugin at the end picks the classes and puts a wrapper around the element; the
 * wrapper works out names and lengths and writes them to the element as custom properties, which
 * the classes read by `var()`. An anchor's name travels down to its descendants through
 * `AnchorContext`. What is anchored is a manual popover, so the wrapper has to contribute that
 * attribute and the reference before its layout effects can show it.
 */
import { use, useLayoutEffect, useRef } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { AnchorContext, useAnchorName } from "#ui/elements/anchors/anchor-name.ts";
import { showAsPopover } from "#ui/elements/anchors/popovers.ts";
import type { AnchoredAt, PositionArea } from "../anchored-at.ts";
import { getPlugin, getWrapper, type Props, type Style, type WrapperProps } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";
import { tShirtSizeInPixels } from "../scale.ts";

// The browser places what is anchored, so that it follows its anchor without any work of ours.
const { classes, stylesheet } = getPluginStyles("anchor", {
  anchor: "anchor-name: var(--anchor-name)",
  anchoredAt: `
    position: fixed;
    inset: auto;
    position-anchor: var(--anchor-target);
    position-area: var(--anchor-position);
    position-try-fallbacks: flip-block, flip-inline, flip-block flip-inline;
    anchor-name: --anchored-frame;
    anchor-scope: --anchored-frame;

    /* More than one class, as those that lay out its content would show it. */
    &:not(:popover-open):not(#id) { display: none }

    /* On its way from the anchor the pointer is already on the element. */
    &::before {
      content: "";
      position: fixed;
      position-anchor: --anchored-frame;
      inset: calc(anchor(top) - var(--anchor-gap, 0px)) calc(anchor(right) - var(--anchor-gap, 0px))
        calc(anchor(bottom) - var(--anchor-gap, 0px)) calc(anchor(left) - var(--anchor-gap, 0px));
      z-index: -1;
    }`,
  anchorWidth: "width: anchor-size(width)",
  anchorPoint: `
    position: fixed;
    inset: auto;
    left: var(--anchor-point-x);
    top: var(--anchor-point-y);
    width: 0;
    height: 0;
    margin: 0;
    padding: 0;
    border: 0;
    background: none;
    overflow: visible;
    anchor-name: var(--anchor-name)`,
  "anchor-and-anchoredAt": "anchor-name: var(--anchor-name, --anchored-frame), --anchored-frame",
});

/** The class of what may bear an anchor's name. */
export const anchorClass = classes.anchor;

/** Keeps the name of an anchor from what lies inside it. */
export const anchorNameStylesheet = asStylesheet({
  id: "ui/elements/plugins/anchor-name.css",
  css: '@property --anchor-name { syntax: "*"; inherits: false }',
});

/**
 * Contributes to the element while rendering, then finishes the work on the real node in layout
 * effects, before the browser paints. The point, if there is one, is rendered as a sibling before
 * the element.
 */
const AnchorWrapperComponent = ({
  isAnchor,
  anchoredAt,
  contributeRef,
  contributeProps,
  children,
}: WrapperProps & { readonly isAnchor: boolean; readonly anchoredAt: AnchoredAt | undefined }) => {
  const ownName = useAnchorName();
  const enclosingName = use(AnchorContext);
  const element = useRef<HTMLElement>(null);
  const pointElement = useRef<HTMLDivElement>(null);
  const {
    position,
    point,
    gap = "xs",
  } = isObject(anchoredAt) ? anchoredAt : { position: anchoredAt };
  // A point bears this component's own name. Otherwise the name comes from the nearest anchor
  // above: the context is read outside the provider below, so an element that is both anchor and
  // anchored doesn't get itself as its target.
  const target = point ? ownName : enclosingName;

  if (position && !target) {
    throw new Error(
      `Tried to position an element at "${position}" without an anchor. Either give an ancestor the $anchor prop, or anchor to a point instead.`,
    );
  }

  // A boolean as the dependency: new coordinates, or an equal point in a new object, don't run the
  // effect again, so the popover stays open while its point moves.
  const hasPoint = Boolean(point);
  // Stands before the effect of the element, as effects run in their order and the point has to be
  // there first for what is anchored to it.
  useLayoutEffect(() => (hasPoint ? showAsPopover(pointElement.current) : undefined), [hasPoint]);
  useLayoutEffect(() => (position ? showAsPopover(element.current) : undefined), [position]);

  const gapLength = `${tShirtSizeInPixels(gap)}px`;
  const pointStyle = point && {
    "--anchor-point-x": `${point.x}px`,
    "--anchor-point-y": `${point.y}px`,
  };

  // Has no dependency list, so it runs after every rendering of the wrapper and brings moved
  // points and changed gaps to the element without rendering that again.
  useLayoutEffect(() => {
    const style: Record<string, string | undefined> = {
      ...(isAnchor && { "--anchor-name": ownName }),
      ...(position && {
        "--anchor-position": position,
        "--anchor-target": target,
        "--anchor-gap": gapLength,
        [getMarginTowardsAnchor(position)]: gapLength,
        ...pointStyle,
      }),
    };

    for (const [name, value] of Object.entries(style)) {
      element.current?.style.setProperty(name, value ?? "");
    }
  });

  contributeRef(element);

  // The `popover` attribute has to be there before the element can be shown as one. With "manual",
  // neither Escape nor a click elsewhere closes it.
  if (anchoredAt) {
    contributeProps({ popover: "manual" });
  }

  const content = (
    <>
      {pointStyle && (
        <div
          ref={pointElement}
          popover="manual"
          className={classes.anchorPoint}
          style={{ "--anchor-name": ownName, ...pointStyle } as Style}
        />
      )}
      {children}
    </>
  );

  return isAnchor ? <AnchorContext value={ownName}>{content}</AnchorContext> : content;
};

/**
 * The gap is a margin on the side that faces the anchor, judged by the first word: "bottom
 * span-right" lies below it and gives "margin-top". Whatever is not bottom, top or right, such as
 * "left", gets "margin-right".
 */
const getMarginTowardsAnchor = (position: PositionArea) => {
  switch (position.split(" ")[0]) {
    case "bottom":
      return "margin-top";
    case "top":
      return "margin-bottom";
    case "right":
      return "margin-left";
    default:
      return "margin-right";
  }
};

export const anchorPlugin = getPlugin({
  props: ["$anchor", "$anchoredAt"],
  stylesheet,
  // Reads `$color`, `$border` and others that it doesn't stand for, to keep what the element was
  // given and fill in only the rest. The plugins of those props have to run later to see the
  // result. For `$border`, a given width replaces "zero", and a radius is kept beside it.
  getChanges: ({
    $anchor = false,
    $anchoredAt,
    ...props
  }: Props & { readonly $anchor?: boolean; readonly $anchoredAt?: AnchoredAt }) => ({
    classes: [
      $anchor && classes.anchor,
      $anchoredAt && classes.anchoredAt,
      $anchor && $anchoredAt && classes["anchor-and-anchoredAt"],
      isObject($anchoredAt) && !$anchoredAt.point && $anchoredAt.width && classes.anchorWidth,
    ],
    wrapper: getWrapper(AnchorWrapperComponent, { isAnchor: $anchor, anchoredAt: $anchoredAt }),
    // The browser gives a popover a look of its own.
    ...($anchoredAt && {
      props: {
        $color: props.$color ?? "inherit",
        $backgroundColor: props.$backgroundColor ?? "transparent",
        $padding: props.$padding ?? "zero",
        $margin: props.$margin ?? "zero",
        $overflow: props.$overflow ?? "visible",
        $border: { width: "zero", ...(props.$border as object) },
      },
    }),
  }),
});
