/** What Tab stops at inside an element, in its order. */
export const getTabStops = (element: Element): readonly HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>("*")].filter(
    (one) => one.tabIndex >= 0 && !one.matches(":disabled") && one.checkVisibility(),
  );

/** Leads Tab from the last element to the first and back: by itself, it would go on to what is behind. */
export const keepTabInside = (
  dialog: HTMLElement,
  event: Pick<KeyboardEvent, "preventDefault" | "shiftKey" | "target">,
): void => {
  const stops = getTabStops(dialog);
  const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];

  if (event.target === from || event.target === dialog) {
    event.preventDefault();
    to?.focus();
  }
};
