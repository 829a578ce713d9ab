import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { isBefore } from "#core/utilities/page/document-order.ts";
import { longestHurry } from "#core/utilities/promises/second-press.ts";
import { getTabStops } from "#desktop/page/dialogs/keep-tab-inside.ts";
import { getTopmostModal } from "#ui/components/modals/modal.tsx";

type Place = { readonly parent: Element; readonly index: number };

/** An element that had the focus, and where it stood in what is around it, the nearest first. */
type Left = {
  readonly element: Element;
  /** The page itself, or the menu or dialog above it. */
  readonly layer: Element | null;
  readonly places: readonly Place[];
  /** When it lost the focus, and when its layer first did. */
  readonly at: number;
  readonly firstAt: number;
  /** Whether the user's last press was there, and may have closed a menu or dialog. */
  readonly isByUser: boolean;
};

/** Whether a key may close the menu or dialog that it is pressed in. Others type, or move in it. */
const mayClose = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  ctrlKey || metaKey || altKey || !/^(ArrowUp|ArrowDown|[^ ])$/.test(key);

/** How far back somebody is led whose menu, and the dialog that it opened, have gone. */
const rememberedLayers = 5;

const getLayer = (element: Element) => element.closest("[popover], body > *");

/** Whether an element that had the focus can have it again. */
const isThere = (element: Element): element is HTMLElement =>
  element instanceof HTMLElement &&
  element.isConnected &&
  !element.matches(":disabled") &&
  !element.closest("[inert]") &&
  element.checkVisibility();

/** Tab stops at none of the rows of a tree, and yet they have the keyboard in turn. */
const treeRow = '[role="treeitem"]';

const isStop = (element: Element): element is HTMLElement =>
  isThere(element) && (element.tabIndex >= 0 || element.matches(treeRow));

const getPlaces = (element: Element): readonly Place[] => {
  const places: Place[] = [];
  const isMenu = (child: Element) => child.hasAttribute("popover");

  // What stands beside a menu is not what opened it.
  for (let child = element; child.parentElement && !isMenu(child); child = child.parentElement) {
    places.push({
      parent: child.parentElement,
      index: [...child.parentElement.children].indexOf(child),
    });
  }

  return places;
};

/** The first row of a list, or the list that has none yet. From there the arrow keys lead on. */
const findRows = (element: Element) => {
  const list = [...element.querySelectorAll<HTMLElement>("[data-row-list]")].find((one) =>
    one.checkVisibility(),
  );

  return list?.querySelector<HTMLElement>("[data-row]") ?? list;
};

/** The element, or what is nearest to where it stood. */
const findStop = ({ element, places }: Left): Element | undefined => {
  if (element.isConnected && element.matches(":disabled")) {
    // It is busy. What stands beside it would get the keys that are still meant for it.
    return element.closest(".FullScreenModal") ?? element;
  }

  if (isThere(element)) {
    // A click on a row may have given the focus to something inside.
    return (element.tabIndex < 0 && element.closest(treeRow)) || element;
  }

  // Whoever types would open a menu by his next key.
  const isTypedIn = element.matches("input, textarea");

  for (const { parent, index } of places) {
    // Whatever else stands in the page itself has nothing to do with the element.
    if (parent === document.body) {
      return undefined;
    }

    const isOut = !parent.isConnected || parent.closest("[inert]");
    const children = isOut ? [] : [...parent.children];
    const stop = [...children.slice(index), ...children.slice(0, index).reverse()]
      .values()
      .map((child) => (isStop(child) ? child : (findRows(child) ?? getTabStops(child)[0])))
      .find((found) => found && !(isTypedIn && found.matches('button[aria-haspopup="menu"]')));

    if (stop) {
      return stop;
    }
  }

  return undefined;
};

/** Dialogs stand at the end of the page. */
const isBehind = (element: Element, modal: Element | undefined) =>
  modal !== undefined && isBefore(element, modal);

/**
 * Leaves nobody who uses the keyboard without a focus, and nobody with one behind a dialog. When the element that
 * has it goes, what comes next to it takes over, unless somebody else does. What the user clicks on that takes no
 * focus leaves it where it was. Keys that he still means for a menu or dialog that went by itself do nothing, nor do
 * clicks that he means for such a menu.
 */
export const keepingFocus = getTemporalStartableStoppable({
  id: "keep-focus",
  getStartAndGetStopper: () => () => {
    const listening = new AbortController();
    const { signal } = listening;
    let left: readonly Left[] = [];
    let pressedLayer: Element | null | undefined;

    const takeBack = () => {
      const modal = getTopmostModal();
      const stop = left
        .values()
        .map(findStop)
        .find((found) => found && !isBehind(found, modal));
      const taker = stop ?? modal;

      if (taker instanceof HTMLElement) {
        taker.focus({ preventScroll: true });
      }
    };

    const takeOver = () => {
      const isGone = left[0] && !isThere(left[0].element);

      if (isGone && document.activeElement === document.body) {
        takeBack();
      }
    };

    const note = ({ target: element, relatedTarget }: FocusEvent) => {
      if (element instanceof Element) {
        const layer = getLayer(element);
        const at = performance.now();
        const firstAt = left.find((earlier) => earlier.layer === layer)?.firstAt ?? at;
        const isByUser = pressedLayer === layer;
        left = [
          { element, layer, places: getPlaces(element), at, firstAt, isByUser },
          ...left.filter((earlier) => earlier.layer !== layer),
        ].slice(0, rememberedLayers);
      }

      // Else it goes elsewhere, or the whole window loses it.
      if (!relatedTarget && document.hasFocus()) {
        setTimeout(takeOver);
      }
    };

    const stayInDialog = ({ target }: FocusEvent) => {
      if (target instanceof Element && isBehind(target, getTopmostModal())) {
        takeBack();
      }
    };

    const takeBackFromNothing = () =>
      setTimeout(() => {
        const isNowhere = [document.body, getTopmostModal()].includes(
          document.activeElement as HTMLElement,
        );

        // Text that the user has selected would be so no longer.
        if (isNowhere && getSelection()?.isCollapsed !== false) {
          takeBack();
        }
      });

    const notePress = () => {
      pressedLayer = document.activeElement && getLayer(document.activeElement);
    };

    /** Nobody has seen yet that his menu or dialog went, so that his keys and clicks would act on what lies below. */
    const isMeantForGone = (isClick: boolean) => {
      const focused = document.activeElement && getLayer(document.activeElement);
      // What has opened since is above.
      const belowSince =
        left.find(({ layer }) => layer === focused)?.firstAt ?? Number.POSITIVE_INFINITY;

      return left.some(
        ({ layer, at, isByUser }) =>
          !isByUser &&
          belowSince < at &&
          layer?.checkVisibility() === false &&
          // Who waits for a dialog to go has the mouse where he wants to go on.
          (!isClick || layer.hasAttribute("popover")) &&
          performance.now() - at < longestHurry,
      );
    };

    const keepFromBelow = (event: KeyboardEvent | MouseEvent) => {
      const isClick = event instanceof MouseEvent;

      if (isMeantForGone(isClick)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else if (isClick || mayClose(event)) {
        notePress();
      } else {
        pressedLayer = undefined;
      }
    };

    window.addEventListener("keydown", keepFromBelow, { signal, capture: true });
    window.addEventListener("pointerdown", notePress, { signal, capture: true });
    window.addEventListener("click", keepFromBelow, { signal, capture: true });
    document.addEventListener("focusout", note, { signal });
    document.addEventListener("focusin", stayInDialog, { signal });
    window.addEventListener("mouseup", takeBackFromNothing, { signal, capture: true });
    // The user comes back from another window, or from a frame that has gone.
    window.addEventListener("focus", takeBackFromNothing, { signal });

    return () => listening.abort();
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
