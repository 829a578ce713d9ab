type Modifiers = Pick<KeyboardEvent, "shiftKey" | "metaKey" | "altKey" | "ctrlKey">;

const modifierNames = {
  shiftKey: ["shift"],
  metaKey: ["meta", "cmd"],
  altKey: ["alt"],
  ctrlKey: ["ctrl", "control"],
} as const satisfies Record<keyof Modifiers, readonly string[]>;

/**
 * Acts on one key with exactly the given modifiers, in any case: `onKeyboardShortcut("cmd+k", openSearch)`.
 * Without any name it acts on every key.
 */
export const onKeyboardShortcut = (descriptor: string, callback: () => unknown) => {
  const matches = createMatcher(descriptor);

  return (event: Modifiers & Pick<KeyboardEvent, "key">): void => {
    if (matches(event)) {
      callback();
    }
  };
};

const createMatcher = (descriptor: string) => {
  const names = new Set(descriptor.toLowerCase().split("+").filter(Boolean));
  const modifiers = Object.entries(modifierNames) as [keyof Modifiers, readonly string[]][];
  const keys = names.difference(new Set(Object.values(modifierNames).flat()));

  if (keys.size > 1) {
    throw new Error("only single key combinations are currently supported");
  }

  return (event: Modifiers & Pick<KeyboardEvent, "key">) =>
    names.size === 0 ||
    (keys.has(event.key.toLowerCase()) &&
      modifiers.every(
        ([flag, aliases]) => event[flag] === aliases.some((name) => names.has(name)),
      ));
};

type KeyPress = Modifiers & Pick<KeyboardEvent, "code" | "repeat">;
type Callback<Event> = (event: Event) => unknown;

/** A handler for an element, or the handling of an event at hand. Takes the events of React as well. */
type KeyHandler = {
  <Event extends KeyPress>(callback: Callback<Event>): (event: Event) => void;
  <Event extends KeyPress>(event: Event, callback: Callback<Event>): void;
};

const onKey = (code: string) => {
  const handle = (event: KeyPress, callback: Callback<KeyPress>) => {
    const { shiftKey, metaKey, altKey, ctrlKey, repeat } = event;

    if (event.code === code && !(shiftKey || metaKey || altKey || ctrlKey || repeat)) {
      callback(event);
    }
  };

  return ((...given: [Callback<KeyPress>] | [KeyPress, Callback<KeyPress>]) =>
    given.length === 1
      ? (event: KeyPress) => handle(event, given[0])
      : handle(...given)) as KeyHandler;
};

/** `<input onKeyDown={onEnter(submit)}>` */
export const onEnter = onKey("Enter");

/** `<input onKeyDown={onCancel(close)}>` */
export const onCancel = onKey("Escape");
