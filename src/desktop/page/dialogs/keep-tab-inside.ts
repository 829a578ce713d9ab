/** The elements that Tab stops at inside another, in its order. */
export const getTabStops = (element: Element): readonly HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>("*")].filter(
    (one) => one.tabIndex >= 0 && !one.matches(":disabled") && one.checkVisibility(),
  );

/** Leads Tab from the last element to the first and back: by itself, it would go on to what is behind. */
export const keepTabInside = (
  dialog: HTMLElement,
  event: Pick<KeyboardEvent, "defaultPrevented" | "preventDefault" | "shiftKey" | "target">,
): void => {
  // In an editor the key is a part of the text, and what is open inside has led it already.
  if (event.defaultPrevented) {
    return;
  }

  const stops = getTabStops(dialog);
  const { DOCUMENT_POSITION_PRECEDING, DOCUMENT_POSITION_FOLLOWING } = Node;
  const ahead = event.shiftKey ? DOCUMENT_POSITION_PRECEDING : DOCUMENT_POSITION_FOLLOWING;
  // The focus may also be on something between them, such as a text that was clicked.
  const from = event.target as Node;

  if (!stops.some((stop) => from.compareDocumentPosition(stop) & ahead)) {
    event.preventDefault();
    stops.at(event.shiftKey ? -1 : 0)?.focus();
  }
};
