/** The pressed key, as a keyboard event tells of it. */
export type KeyPress = {
  readonly key: string;
  readonly code: string;
  readonly ctrlKey: boolean;
  readonly altKey: boolean;
  readonly shiftKey: boolean;
  readonly metaKey: boolean;
};

const modifiersByName: Readonly<Record<string, "Ctrl" | "Alt" | "Shift" | "Super">> = {
  cmdorctrl: "Ctrl",
  commandorcontrol: "Ctrl",
  ctrl: "Ctrl",
  control: "Ctrl",
  alt: "Alt",
  option: "Alt",
  shift: "Shift",
  super: "Super",
  meta: "Super",
  cmd: "Super",
  command: "Super",
};

const keysByName: Readonly<Record<string, string>> = {
  plus: "+",
  space: " ",
  esc: "escape",
  return: "enter",
  up: "arrowup",
  down: "arrowdown",
  left: "arrowleft",
  right: "arrowright",
};

const parse = (accelerator: string) => {
  // The last "+" of "Ctrl++" is the key itself.
  const names = accelerator.split(/\+(?=.)/);
  const key = names.pop() ?? "";
  const modifiers = new Set(names.map((name) => modifiersByName[name.toLowerCase()]));

  return { key, modifiers };
};

/** What layouts of other scripts type on the key of a Latin letter, and some Latin ones on that of a digit. */
const isOnKeycap = (key: string, press: KeyPress) =>
  // On a French keyboard, "-" stands there, by which the browser zooms.
  (press.code === `Digit${key}` && press.key !== "-") ||
  (press.code === `Key${key.toUpperCase()}` && /^(?![a-z])\p{Letter}$/iu.test(press.key));

/** Whether the key press is that of an accelerator like "CmdOrCtrl+Shift+P", "Ctrl+Plus" or "F5". */
export const isPressed = (accelerator: string, press: KeyPress): boolean => {
  const { key: name, modifiers } = parse(accelerator);
  const key = keysByName[name.toLowerCase()] ?? name.toLowerCase();
  // On many layouts, characters like "+" are typed with Shift.
  const mayNeedShift = /^[^\p{Letter}\p{Number} ]$/u.test(key);

  return (
    (press.key.toLowerCase() === key || isOnKeycap(key, press)) &&
    press.ctrlKey === modifiers.has("Ctrl") &&
    press.altKey === modifiers.has("Alt") &&
    press.metaKey === modifiers.has("Super") &&
    (press.shiftKey === modifiers.has("Shift") || (press.shiftKey && mayNeedShift))
  );
};

/** How a menu shows an accelerator: "Ctrl+Shift+P" for "Shift+CmdOrCtrl+p". */
export const acceleratorText = (accelerator: string): string => {
  const { key, modifiers } = parse(accelerator);
  const shownKey = key.toLowerCase() === "plus" ? "+" : key.charAt(0).toUpperCase() + key.slice(1);

  return [
    ...(["Ctrl", "Alt", "Shift", "Super"] as const).filter((modifier) => modifiers.has(modifier)),
    shownKey,
  ].join("+");
};
