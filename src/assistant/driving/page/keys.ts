/** Those that the DevTools protocol tells by more than their name. */
const codes: Readonly<Record<string, number>> = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Escape: 27,
  PageUp: 33,
  PageDown: 34,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Insert: 45,
  Delete: 46,
  ...Object.fromEntries(Array.from({ length: 12 }, (_, index) => [`F${index + 1}`, 112 + index])),
};

const modifierBits: Readonly<Record<string, number>> = { Alt: 1, Control: 2, Meta: 4, Shift: 8 };

type KeyEvent = {
  readonly key: string;
  readonly code: string;
  readonly windowsVirtualKeyCode: number;
  readonly modifiers: number;
  /** What the key types. */
  readonly text?: string;
};

const getCode = (key: string) => {
  if (/^[a-z]$/i.test(key)) {
    return `Key${key.toUpperCase()}`;
  }

  return /^\d$/.test(key) ? `Digit${key}` : key;
};

/** "Control+Shift+K", as the DevTools protocol dispatches it. Nothing for a key that there isn't. */
export const toKeyEvent = (written: string): KeyEvent | undefined => {
  // The last one may be the plus itself.
  const [, before = "", name = ""] = /^(.*\+)?(.+)$/s.exec(written) ?? [];
  const modifiers = before.split("+").filter(Boolean);
  const key = name === "Space" ? " " : name;
  const isCharacter = Array.from(key).length === 1;

  if (!(isCharacter || key in codes) || !modifiers.every((modifier) => modifier in modifierBits)) {
    return undefined;
  }

  const bits = modifiers.reduce((sum, modifier) => sum | (modifierBits[modifier] ?? 0), 0);
  const isShortcut = (bits & ~8) !== 0;
  const typed = key === "Enter" ? "\r" : key;

  return {
    key,
    code: key === " " ? "Space" : getCode(key),
    windowsVirtualKeyCode: codes[key] ?? key.toUpperCase().charCodeAt(0),
    modifiers: bits,
    ...((isCharacter || key === "Enter") && !isShortcut && { text: typed }),
  };
};
