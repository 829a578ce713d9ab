/** Keeps an event from what lies around the element: `<menu onClick={stopPropagation}>`. */
export const stopPropagation = (event: Pick<Event, "stopPropagation">): void =>
  event.stopPropagation();
