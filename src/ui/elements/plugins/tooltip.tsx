import { reaction } from "mobx";
import {
  type ComponentType,
  type JSXElementConstructor,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { showAsPopover } from "#ui/elements/anchors/popovers.ts";
import {
  getHoverableContext,
  hoverItemStateForInjectable,
} from "#ui/elements/hover/hovered-items.ts";
import { type Placement, useFloating } from "../floating.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";
import { StyledTooltipContainer, tooltipStylesheet } from "../styled-tooltip-container.tsx";

export type Tooltip =
  | string
  | {
      readonly contentText?: string | undefined;
      /** Takes the place of the text. */
      readonly Content?: JSXElementConstructor<never> | undefined;
      readonly contentProps?: object | undefined;
      /** "bottom" unless given. */
      readonly position?: Placement | undefined;
      readonly onTooltipShown?: (() => void) | undefined;
    };

/** Checks the props of a tooltip's content: `$tooltip={getTooltipProps({ Content: Quota, contentProps: { quota } })}` */
export const getTooltipProps = <ContentProps extends object>(tooltip: {
  readonly Content: ComponentType<ContentProps>;
  readonly contentProps: ContentProps;
  readonly position?: Placement;
  readonly onTooltipShown?: () => void;
}): Tooltip => tooltip;

/** The tooltip of an element that shows none, also not that of an element around it. */
export const suppressTooltip: Tooltip = { contentText: "" };

/** The time that the pointer rests on an element before its tooltip shows, in milliseconds. */
export const tooltipDelayInjectable = make("tooltip-delay", () => 500);

// One for all tooltips, so that only that of the innermost element shows.
const tooltipContext = getHoverableContext<object>();

const TooltipWrapperComponent = ({
  tooltip,
  contributeRef,
  contributeProps,
  children,
}: WrapperProps & { readonly tooltip: Tooltip }) => {
  const hovered = useInject(hoverItemStateForInjectable)(tooltipContext);
  const delay = useInject(tooltipDelayInjectable);
  const element = useRef<HTMLElement>(null);
  const [isShown, setIsShown] = useState(false);
  const stopWatching = useRef<Disposer>(noop);
  const key = useRef({}).current;

  useEffect(
    () => () => {
      stopWatching.current();
      hovered.remove(key);
    },
    [hovered, key],
  );

  const hide = () => {
    hovered.leave(key);
    stopWatching.current();
    setIsShown(false);
  };

  contributeRef(element);
  contributeProps({
    // React keeps the same events of the mouse from disabled buttons, whose tooltip says why they are.
    onPointerEnter: () => {
      hovered.enter(key, key, delay);
      // Only what the pointer is on watches, and not every element with a tooltip.
      stopWatching.current();
      stopWatching.current = reaction(() => hovered.item.get() === key, setIsShown);
    },
    onPointerLeave: hide,
    // Who clicks knows what it is, and wants to see what comes of it.
    onMouseDown: hide,
  });

  return (
    <>
      {children}
      {isShown && <TooltipBox tooltip={tooltip} element={element.current} onType={hide} />}
    </>
  );
};

const TooltipBox = ({
  tooltip,
  element,
  onType,
}: {
  readonly tooltip: Tooltip;
  readonly element: Element | null;
  readonly onType: () => void;
}) => {
  // Who types looks elsewhere, and it may cover what he types.
  useEffect(() => {
    window.addEventListener("keydown", onType, { capture: true });

    return () => window.removeEventListener("keydown", onType, { capture: true });
  });

  const { contentText, contentProps, position, onTooltipShown, ...props } =
    typeof tooltip === "string" ? ({ contentText: tooltip } as Exclude<Tooltip, string>) : tooltip;
  const Content = props.Content as ComponentType | undefined;
  const content = Content ? <Content {...contentProps} /> : contentText;

  return (
    content &&
    createPortal(
      <FloatingStyledTooltipContainer {...{ position, element, onTooltipShown }}>
        {content}
      </FloatingStyledTooltipContainer>,
      document.body,
    )
  );
};

const FloatingStyledTooltipContainer = ({
  position = "bottom",
  element,
  onTooltipShown = noop,
  children,
}: {
  readonly position: Placement | undefined;
  readonly element: Element | null;
  readonly onTooltipShown: (() => void) | undefined;
  readonly children: ReactNode;
}) => {
  const { refs, floatingStyles } = useFloating(position, element);

  useLayoutEffect(() => {
    onTooltipShown();

    return showAsPopover(refs.floating.current);
  }, []);

  return (
    <StyledTooltipContainer
      ref={refs.setFloating}
      role="tooltip"
      popover="manual"
      style={floatingStyles}
    >
      {children}
    </StyledTooltipContainer>
  );
};

export const tooltipPlugin = getPlugin({
  props: ["$tooltip"],
  // An empty text keeps the tooltip of an element around away.
  takesFalsy: true,
  stylesheet: tooltipStylesheet,
  getChanges: ({ $tooltip }: { readonly $tooltip: Tooltip | false }) =>
    $tooltip === false
      ? {}
      : { wrapper: getWrapper(TooltipWrapperComponent, { tooltip: $tooltip }) },
});
