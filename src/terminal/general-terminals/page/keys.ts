/** The keys that users press without typing anything into a program. */
const silentKeys: ReadonlySet<string> = new Set([
  "Alt",
  "AltGraph",
  "CapsLock",
  "Control",
  "Fn",
  "Meta",
  "NumLock",
  "PageDown",
  "PageUp",
  "Shift",
]);

/** What the keys do with Command that other terminals of the system have on them: "to the line's beginning" … */
const commandSequences: Readonly<Record<string, string>> = {
  ArrowLeft: "\x01",
  ArrowRight: "\x05",
  Backspace: "\x15",
};

const newLine = "\x1b\r";

/** Reads keys that terminals of their own accord would send otherwise, or not at all. */
export const createKeyHandler =
  ({
    isMac,
    send,
    onTyping,
  }: {
    readonly isMac: boolean;
    readonly send: (text: string) => void;
    readonly onTyping: () => void;
  }) =>
  (event: KeyboardEvent): boolean => {
    const { type, key, code, ctrlKey, altKey, metaKey, shiftKey } = event;
    const isPressed = type === "keydown";

    if (isPressed && !silentKeys.has(key)) {
      onTyping();
    }

    if (key === "Enter" && shiftKey && !ctrlKey && !altKey && !metaKey) {
      if (isPressed) {
        event.preventDefault();
        send(newLine);
      }

      return true;
    }

    const sequence = isMac && metaKey && !ctrlKey && !altKey ? commandSequences[code] : undefined;

    if (sequence && isPressed) {
      event.preventDefault();
      send(sequence);
    }

    return sequence !== undefined && isPressed;
  };
