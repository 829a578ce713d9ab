/*
 * Gives tools two ways to use the keyboard of a window. Text is inserted as a whole into the
 * focused field, with no key events of its own, whereas a key goes through a press and a release
 * that the window is told about beforehand. Both refuse bad input before anything is sent.
 */
import { getDrivingFunctionBunch } from "./declare-driving-function.ts";
import { driveInjectable } from "./drive.ts";
import { toKeyEvent } from "./keys.ts";
import { takesText } from "./scripts.ts";

export const typeTextFunction = getDrivingFunctionBunch({
  kind: "type-text",
  description:
    "Types a text into the field of a window of Ostrel that has the focus, after what is in it already. Click the field first.",
  inputDescription: "`text` (string): what to type.",
  outputDescription: "Nothing. Fails when no field has the focus.",
  drive:
    (di) =>
    async ({ text }: { readonly text?: string }, { window, signal }) => {
      if (!text) {
        throw new Error("Give the `text` to type.");
      }

      const drive = di.inject(driveInjectable);

      if (!(await drive.evaluate(window, takesText))) {
        throw new Error("No field has the focus. Click the one to type into first.");
      }

      // Asking the page took a round trip, in which the user may have stopped the tool.
      signal.throwIfAborted();
      await drive.command(window, "Input.insertText", { text });
    },
});

export const pressKeyFunction = getDrivingFunctionBunch({
  kind: "press-key",
  description:
    "Presses a key in a window of Ostrel, and lets it go: to confirm, close or move through something, or for a keyboard shortcut.",
  inputDescription:
    '`key` (string): "Enter", "Escape", "Tab", "ArrowDown", "a", also with modifiers before it: "Control+Shift+K".',
  outputDescription: "Nothing. Fails for a key that it doesn't know.",
  drive:
    (di) =>
    async ({ key }: { readonly key?: string }, { window, signal }) => {
      // A missing key becomes an empty string, which is refused like an unknown name.
      const event = toKeyEvent(key ?? "");

      if (!event) {
        throw new Error(`There is no key "${key}".`);
      }

      const { command, whilePressing } = di.inject(driveInjectable);
      // The release goes without the text, which belongs to the press. "Enter" types "\r" and goes
      // as `keyDown`, while "Control+Shift+K" has no text, so it goes as `rawKeyDown` with
      // modifiers 2 | 8 = 10.
      const { text, ...released } = event;

      await whilePressing(window, signal, async () => {
        try {
          await command(window, "Input.dispatchKeyEvent", {
            type: text ? "keyDown" : "rawKeyDown",
            ...event,
          });
        } finally {
          // No key hangs when the user stops the tool now.
          await command(window, "Input.dispatchKeyEvent", { type: "keyUp", ...released });
        }
      });
    },
});
