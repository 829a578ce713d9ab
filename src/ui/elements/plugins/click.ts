import { type IObservableValue, observable, runInAction } from "mobx";
import type { HTMLAttributes, KeyboardEvent, MouseEvent } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { onMiddleClick, onTrigger } from "#core/utilities/page/triggers.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import { chainHandlers } from "../chain-handlers.ts";
import { onRightTriggerInjectable } from "../on-right-trigger.ts";
import { getPlugin } from "../plugin.ts";

export type ClickDetails = {
  /** In the window. For a key it is the centre of the element. */
  readonly cursor: { readonly x: number; readonly y: number };
  readonly cause: "click" | "keyboard";
};

export type ClickHandler = (details: ClickDetails) => unknown;

export type ClickProps = {
  /**
   * Also called on Enter and Space. Of clickable elements in each other, only the innermost acts. While
   * a promise is pending that it returned, the element looks busy.
   */
  readonly $onClick?: ClickHandler;
  readonly $onOnlyMouseClick?: ClickHandler;
  /** Also called on Control and Enter, or on Command and Enter on a Mac. */
  readonly $onRightClick?: ClickHandler;
  readonly $onMiddleClick?: ClickHandler;
  readonly $onDoubleClick?: ClickHandler;
};

type OwnProps = Pick<
  HTMLAttributes<HTMLElement>,
  | "onAuxClick"
  | "onClick"
  | "onContextMenu"
  | "onDoubleClick"
  | "onKeyDown"
  | "onMouseDown"
  | "role"
  | "tabIndex"
> & { readonly $cursor?: string; readonly disabled?: boolean };

/** Clicks and key presses that an element has acted on. Those around it leave them alone. */
const handledEvents = new WeakSet<Event>();

export const clickPlugin = getPlugin({
  props: ["$onClick", "$onOnlyMouseClick", "$onRightClick", "$onMiddleClick", "$onDoubleClick"],
  createState: () => observable.box(0),
  getChanges: (props: ClickProps & OwnProps, pendingClicks: IObservableValue<number>) => {
    const { $onClick, $onOnlyMouseClick, $onRightClick, $onMiddleClick, $onDoubleClick } = props;
    const click = $onClick || $onOnlyMouseClick;

    if ($onClick && $onOnlyMouseClick) {
      console.warn("An element has both $onClick and $onOnlyMouseClick: only $onClick is called.");
    }

    const act = (event: MouseEvent | KeyboardEvent) => {
      if (
        click &&
        !props.disabled &&
        !handledEvents.has(event.nativeEvent) &&
        !endsSelectionOfText(event)
      ) {
        handledEvents.add(event.nativeEvent);
        countWhilePending(pendingClicks, click(getDetails(event)));
      }
    };

    const onRightTrigger = $onRightClick && useInject(onRightTriggerInjectable);

    const handlers: HTMLAttributes<HTMLElement> = {
      ...(click && { onClick: act }),
      ...(($onClick || $onRightClick) && {
        onKeyDown: (event) => {
          if ($onClick && !isForControlInside(event)) {
            onTrigger(event, act);
            preventClick(event);
          }

          if ($onRightClick) {
            onRightTrigger?.(event, tell($onRightClick));
          }
        },
      }),
      ...($onRightClick && { onContextMenu: tell($onRightClick) }),
      ...($onDoubleClick && { onDoubleClick: tell($onDoubleClick) }),
      ...((click || $onMiddleClick) && {
        onMouseDown: (event) => {
          selectedBefore = String(getSelection());

          if ($onMiddleClick) {
            // Otherwise the page would scroll with the pointer.
            onMiddleClick(event, () => event.preventDefault());
          }
        },
      }),
      ...($onMiddleClick && {
        onAuxClick: (event) => onMiddleClick(event, tell($onMiddleClick)),
      }),
    };

    return {
      props: {
        ...chainHandlers(props, handlers),
        tabIndex: props.tabIndex ?? (click || $onRightClick || $onDoubleClick ? 0 : undefined),
        role: props.role ?? (click ? "button" : undefined),
        $cursor: props.$cursor || getCursor(props, pendingClicks.get() > 0),
      },
    };
  },
});

/** Enter breaks a line of text, follows a link, presses a button and submits a form. */
const controlsWithEnter = "a[href], button, summary, textarea, form input, [contenteditable]";

const isForControlInside = ({ target, currentTarget }: KeyboardEvent) =>
  target !== currentTarget && (target as Element).matches(controlsWithEnter);

/** The browser would click a button again and again while a key is held, and also for Shift and Enter. */
const preventClick = (event: KeyboardEvent) => {
  if (event.target === event.currentTarget && ["Enter", "Space"].includes(event.code)) {
    event.preventDefault();
  }
};

const getCursor = (
  { $onClick, $onOnlyMouseClick, $onRightClick, disabled }: ClickProps & OwnProps,
  isBusy: boolean,
) => {
  if (isBusy) {
    return "progress";
  }

  if (disabled) {
    return undefined;
  }

  return $onClick || $onOnlyMouseClick ? "pointer" : $onRightClick && "context-menu";
};

const tell = (handler: ClickHandler) => (event: MouseEvent | KeyboardEvent) => {
  handler(getDetails(event));
};

const getDetails = (event: MouseEvent | KeyboardEvent): ClickDetails =>
  "button" in event
    ? {
        cursor: { x: event.clientX, y: event.clientY },
        // The browser turns some keys into clicks, which count as none. So do clicks with other buttons.
        cause: event.detail > 0 || event.button > 0 ? "click" : "keyboard",
      }
    : { cursor: getCentre(event.currentTarget), cause: "keyboard" };

/** When the button was last pressed. A click on selected text takes the selection away only afterwards. */
let selectedBefore = "";

/** The button is released after text was selected with it, which is no click for the user. */
const endsSelectionOfText = (event: MouseEvent | KeyboardEvent) => {
  const selection = getSelection();
  const selected = String(selection);

  if (!("button" in event) || !selected || selected === selectedBefore) {
    return false;
  }

  const caret = document.caretPositionFromPoint(event.clientX, event.clientY);

  return caret !== null && selection?.containsNode(caret.offsetNode, true) === true;
};

const getCentre = (element: Element) => {
  const { left, width, top, height } = element.getBoundingClientRect();

  return { x: left + width / 2, y: top + height / 2 };
};

const countWhilePending = (count: IObservableValue<number>, outcome: unknown) => {
  if (!isPromiseLike(outcome)) {
    return;
  }

  const add = (difference: number) => runInAction(() => count.set(count.get() + difference));
  add(1);
  // A rejection is passed on, so that it is reported as nobody handles it.
  void Promise.resolve(outcome).finally(() => add(-1));
};
