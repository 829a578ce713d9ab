/*
 * Keeps the focused item of a context in step with the focus of the page. Layout effects register
 * the element under its context and item, and the contributed handlers set or clear that item on
 * focus and blur. The handlers read `latest`, so they work with the item of the last commit. For
 * contexts with keyboard navigation, keys and a moving pointer also shift the focus.
 */
import { runInAction } from "mobx";
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useLayoutEffect,
  useRef,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { FocusableContext, FocusableItem } from "#ui/elements/focus/focusable-contexts.ts";
import {
  focusableElementsInjectable,
  focusableItemStateInjectable,
} from "#ui/elements/focus/focused-items.ts";
import { keyboardNavigationStateInjectable } from "#ui/elements/focus/keyboard-navigation.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";

/** The contexts whose innermost element has already taken a focus event. */
const processedContexts = new WeakMap<Event, Set<FocusableContext>>();

const FocusableWrapperComponent = ({
  focusable,
  tabIndex,
  contributeRef,
  contributeProps,
  children,
}: WrapperProps & { readonly focusable: FocusableItem; readonly tabIndex: number }) => {
  const getFocusedItem = useInject(focusableItemStateInjectable);
  const elements = useInject(focusableElementsInjectable);
  const navigation = useInject(keyboardNavigationStateInjectable);
  const element = useRef<HTMLElement>(null);
  // Tells the effect below whether the item in the state was put there by this element, and so is
  // its to replace or clear.
  const hasFocus = useRef(false);
  const latest = useRef(focusable);
  const { context, item, orderNumber = 0 } = focusable;

  // When the item changes under the focus, the cleanup clears the old one before the effect sets
  // the new one. On unmounting only the cleanup runs, so no removed item stays focused.
  useLayoutEffect(() => {
    latest.current = { context, item };

    if (hasFocus.current) {
      runInAction(() => getFocusedItem(context).set(item));
    }

    return () => {
      if (hasFocus.current) {
        runInAction(() => getFocusedItem(context).set(undefined));
      }
    };
  }, [context, item, getFocusedItem]);

  // React fills the reference before layout effects run, so the element is already there on
  // mounting.
  useLayoutEffect(
    () => (element.current ? elements.add(context, item, element.current) : undefined),
    [context, item, elements],
  );

  useLayoutEffect(
    () =>
      element.current && context.isKeyboardNavigable
        ? navigation.register(context, { item, orderNumber, element: element.current })
        : undefined,
    [context, item, orderNumber, navigation],
  );

  const followPointer = ({ movementX, movementY }: MouseEvent) => {
    // What appears under a pointer at rest leaves the focus to the keys. A field inside keeps it, too.
    if (
      (movementX !== 0 || movementY !== 0) &&
      latest.current.context.isKeyboardNavigable &&
      !element.current?.contains(document.activeElement)
    ) {
      // Without `preventScroll`, the page could scroll under the pointer and bring another element
      // beneath it.
      element.current?.focus({ preventScroll: true });
    }
  };

  contributeRef(element);
  contributeProps({
    tabIndex,
    onFocus: ({ nativeEvent }: FocusEvent) => {
      const { context, item } = latest.current;
      // Focus events bubble in React, so the inner of two nested elements comes first and claims
      // its context. An outer one with the same context then leaves the item alone, while one with
      // another context still sets its own.
      const processed = getOrInsertWith(processedContexts, nativeEvent, () => new Set());

      if (!processed.has(context)) {
        processed.add(context);
        hasFocus.current = true;
        runInAction(() => getFocusedItem(context).set(item));
      }

      if (context.isKeyboardNavigable) {
        navigation.noteItemInFocus(context, item);
      }
    },
    onBlur: ({ relatedTarget, currentTarget }: FocusEvent) => {
      // Focus that moves to something inside is not lost. When it leaves the page, `relatedTarget`
      // is null, `contains` gives false and the item is cleared.
      if (!currentTarget.contains(relatedTarget)) {
        hasFocus.current = false;
        runInAction(() => getFocusedItem(latest.current.context).set(undefined));
      }
    },
    onKeyDown: (event: KeyboardEvent) => {
      const { context, item } = latest.current;

      // Keys that `moveFocus` does not take keep their default action, such as scrolling or
      // typing.
      if (context.isKeyboardNavigable && navigation.moveFocus(context, item, event.key)) {
        event.preventDefault();
      }
    },
    onMouseMove: followPointer,
  });

  return children;
};

export const focusablePlugin = getPlugin({
  props: ["$focusable"],
  // With -1 the element can be focused by a click or by code, but is no stop for the Tab key.
  getChanges: ({
    $focusable,
    tabIndex = -1,
  }: {
    readonly $focusable: FocusableItem;
    readonly tabIndex?: number;
  }) => ({
    wrapper: getWrapper(FocusableWrapperComponent, { focusable: $focusable, tabIndex }),
  }),
});
