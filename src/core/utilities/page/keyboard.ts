import { createTrigger, hasModifier, type Modifiers } from "./triggers.ts";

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

/**
 * Whether a key press is that of a code like "KeyW". Letters go by what is typed, and by the key's place only where
 * the layout has no Latin ones: on a French keyboard, "W" stands where others have "Z".
 */
export const isKeyOfCode = (
  code: string,
  { key, code: place, altKey }: Pick<KeyboardEvent, "altKey" | "code" | "key">,
): boolean => {
  if (/^[a-z]$/i.test(key)) {
    return code === `Key${key.toUpperCase()}`;
  }

  // With Alt, letters are signs on a Mac.
  const isSign = !altKey && /^\P{Letter}$/u.test(key);

  return code === place && !(isSign && code.startsWith("Key"));
};

const onKey = (pressed: string) =>
  createTrigger<Modifiers & Pick<KeyboardEvent, "code" | "repeat">>((event, callback) => {
    if (event.code === pressed && !event.repeat && !hasModifier(event)) {
      callback(event);
    }
  });

/** `<input onKeyDown={onEnter(submit)}>` */
export const onEnter = onKey("Enter");

/** `<input onKeyDown={onCancel(close)}>` */
export const onCancel = onKey("Escape");
