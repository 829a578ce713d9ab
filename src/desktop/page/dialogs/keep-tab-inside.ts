/** Leads Tab from the last element to the first and back: by itself, it would go on to what is behind. */
export const keepTabInside = (
  dialog: HTMLElement,
  event: Pick<KeyboardEvent, "preventDefault" | "shiftKey" | "target">,
): void => {
  const stops = [...dialog.querySelectorAll<HTMLElement>("*")].filter(
    (element) =>
      element.tabIndex >= 0 && !element.matches(":disabled") && element.checkVisibility(),
  );
  const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];

  if (event.target === from || event.target === dialog) {
    event.preventDefault();
    to?.focus();
  }
};
