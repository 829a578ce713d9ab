/** Class names in the order in which they were added, each once. */
export type ClassList = {
  readonly text: string;
  readonly extended: Map<string, ClassList>;
};

export const noClasses: ClassList = { text: "", extended: new Map() };

/**
 * Elements have the same few combinations of classes again and again. Each is written once, and the
 * browser, too, is faster with a text that it knows.
 */
export const addClass = (list: ClassList, name: string): ClassList => {
  const known = list.extended.get(name);

  if (known) {
    return known;
  }

  const names = list.text.split(" ").filter(Boolean);
  const extended = names.includes(name)
    ? list
    : { text: [...names, name].join(" "), extended: new Map() };
  list.extended.set(name, extended);

  return extended;
};
