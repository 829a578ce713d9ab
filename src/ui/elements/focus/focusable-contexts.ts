import { createContext, use } from "react";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/** A group of elements, of which at most one has the focus. */
type PlainFocusableContext = {
  readonly id: string;
  readonly isKeyboardNavigable: false;
  /** The value of `$focusable` for the element that stands for an item. */
  readonly focusable: (item: unknown) => FocusableItem;
};

/** Arrow keys, Home and End move the focus between the elements, and it follows the pointer. */
export type KeyboardNavigableFocusableContext = {
  readonly id: string;
  readonly isKeyboardNavigable: true;
  readonly orientation: "vertical" | "horizontal";
  readonly takesFocusAsItAppears: boolean;
  readonly focusable: (item: unknown, orderNumber?: number) => FocusableItem;
};

export type FocusableContext = PlainFocusableContext | KeyboardNavigableFocusableContext;

export type FocusableItem = {
  readonly context: FocusableContext;
  readonly item: unknown;
  readonly orderNumber?: number | undefined;
};

// Whoever asks for a context again is given the same one, and so shares its focus.
const contexts = new Map<string, FocusableContext>();

const getOrCreateContext = <Context extends FocusableContext>(
  key: readonly unknown[],
  createContext: () => Context,
) => getOrInsertWith(contexts, JSON.stringify(key), createContext) as Context;

export const getFocusableContext = (id: string): PlainFocusableContext =>
  getOrCreateContext([id], () => {
    const context: PlainFocusableContext = {
      id,
      isKeyboardNavigable: false,
      focusable: (item) => ({ context, item }),
    };

    return context;
  });

export const getKeyboardNavigableFocusableContext = (
  id: string,
  {
    orientation = "vertical",
    takesFocusAsItAppears = true,
  }: Partial<Pick<KeyboardNavigableFocusableContext, "orientation" | "takesFocusAsItAppears">> = {},
): KeyboardNavigableFocusableContext =>
  getOrCreateContext([id, orientation, takesFocusAsItAppears], () => {
    const context: KeyboardNavigableFocusableContext = {
      id,
      isKeyboardNavigable: true,
      orientation,
      takesFocusAsItAppears,
      focusable: (item, orderNumber) => ({ context, item, orderNumber }),
    };

    return context;
  });

/** Given to each contributed child of a list, which passes it on as `$focusable`. */
export const contextForFocusableItem = createContext<FocusableItem | undefined>(undefined);

export const useFocusableItem = (): FocusableItem | undefined => use(contextForFocusableItem);
