/**
 * Makes an element with its properties and content:
 *
 *     element("button", { className: "default", onclick: save }, "Save")
 */
export const element = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
  ...content: readonly (Node | string)[]
): HTMLElementTagNameMap[Tag] => {
  const made = Object.assign(document.createElement(tag), properties);
  made.append(...content);

  return made;
};

/** Listens to the Enter key in a field. */
export const onEnter = (enter: () => void) => (event: KeyboardEvent) => {
  if (event.key === "Enter" && !event.isComposing) {
    // Else the same press would also push the button that has the focus next.
    event.preventDefault();
    enter();
  }
};
