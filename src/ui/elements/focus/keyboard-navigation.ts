import { make } from "#core/container/injectable.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { inDocumentOrder } from "#core/utilities/page/document-order.ts";
import type { KeyboardNavigableFocusableContext } from "./focusable-contexts.ts";

type Context = KeyboardNavigableFocusableContext;

type Entry = {
  readonly item: unknown;
  readonly orderNumber: number;
  readonly element: HTMLElement;
};

type Navigation = {
  readonly entries: Set<Entry>;
  /** Has the focus, or gets it back when whatever lies above has gone. */
  itemInFocus: unknown;
  hasAppeared: boolean;
};

/**
 * Moves the focus between the elements of a context, and between contexts: one that appears lies above
 * those that are there, as an open menu does.
 */
export const keyboardNavigationStateInjectable = make("keyboard-navigation-state", () => {
  // The last to appear is on top.
  const navigations = new Map<Context, Navigation>();

  const getSortedEntries = (context: Context) =>
    orderByOrderNumber(
      [...(navigations.get(context)?.entries ?? [])].sort((one, other) =>
        inDocumentOrder(one.element, other.element),
      ),
    );

  const focusWhatShouldHaveFocus = () => {
    const [context, navigation] = [...navigations].at(-1) ?? [];

    // A window in the background leaves the focus to the one in front.
    if (!context || !navigation || !document.hasFocus()) {
      return;
    }

    const isFocusFree = (document.activeElement ?? document.body) === document.body;
    const takesFocus = !navigation.hasAppeared && context.takesFocusAsItAppears;
    navigation.hasAppeared = true;

    // Who writes elsewhere goes on doing so while elements come and go here.
    if (!isFocusFree && !takesFocus) {
      return;
    }

    const entries = getSortedEntries(context);
    const target =
      entries.find(({ item }) => item === navigation.itemInFocus) ??
      (context.takesFocusAsItAppears ? entries[0] : undefined);

    if (target?.element.isConnected) {
      target.element.focus();
    }
  };

  return {
    register: (context: Context, entry: Entry) => {
      const navigation = navigations.get(context) ?? {
        entries: new Set(),
        itemInFocus: undefined,
        hasAppeared: false,
      };
      navigations.set(context, navigation);
      navigation.entries.add(entry);
      queueMicrotask(focusWhatShouldHaveFocus);

      return () => {
        navigation.entries.delete(entry);

        if (navigation.entries.size === 0) {
          navigations.delete(context);
        }

        queueMicrotask(focusWhatShouldHaveFocus);
      };
    },
    noteItemInFocus: (context: Context, item: unknown) => {
      const navigation = navigations.get(context);

      if (navigation) {
        navigation.itemInFocus = item;
      }
    },
    /** Whether the key moves the focus, away from an item. */
    moveFocus: (context: Context, from: unknown, key: string): boolean => {
      const entries = getSortedEntries(context);
      const step = getStep(key, context.orientation);

      if (!step || entries.length === 0) {
        return false;
      }

      const position = entries.findIndex(({ item }) => item === from);
      const target =
        typeof step === "number"
          ? entries.at((position + step) % entries.length)
          : entries.at(step === "first" ? 0 : -1);
      target?.element.focus();

      return true;
    },
  };
});

const getStep = (key: string, orientation: Context["orientation"]) => {
  const [next, previous] =
    orientation === "vertical" ? ["ArrowDown", "ArrowUp"] : ["ArrowRight", "ArrowLeft"];

  switch (key) {
    case next:
      return 1;
    case previous:
      return -1;
    case "Home":
      return "first";
    case "End":
      return "last";
    default:
      return undefined;
  }
};
