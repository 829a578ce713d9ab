/*
 * Tests the keyboard helpers with key presses made in a real browser. An input has the focus, so
 * events start there and rise to the window, where most handlers listen. `countCalls` does the
 * counting for shortcuts, Enter and Escape alike.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { addElementEventListener, addWindowEventListener } from "./event-listeners.ts";
import { isKeyOfCode, onCancel, onEnter, onKeyboardShortcut } from "./keyboard.ts";
import { prevDefault } from "./prev-default.ts";

const input = document.createElement("input");

beforeEach(() => {
  document.body.append(input);
  input.focus();
});

afterEach(() => {
  input.value = "";
  input.remove();
});

const countCalls = async (
  keys: string,
  makeHandler: (callback: () => void) => (event: KeyboardEvent) => unknown,
) => {
  const callback = vi.fn();
  const stop = addWindowEventListener("keydown", makeHandler(callback));

  await userEvent.keyboard(keys);
  stop();
  // Played again after `stop`, so a listener that stayed would double the count.
  await userEvent.keyboard(keys);

  return callback.mock.calls.length;
};

// Modifiers have to match exactly: an additional Alt silences the shortcut. An empty descriptor
// hears every key, and a modifier alone hears none.
it.each([
  ["Ctrl+Shift+P", "{Control>}{Shift>}p{/Shift}{/Control}", 1],
  ["control+shift+p", "{Control>}{Shift>}{Alt>}p{/Alt}{/Shift}{/Control}", 0],
  ["cmd+k", "{Meta>}k{/Meta}", 1],
  ["meta+k", "k", 0],
  ["escape", "{Escape}", 1],
  ["", "abc", 3],
  ["shift", "{Shift>}a{/Shift}", 0],
])("the shortcut %j hears %j %i times", async (descriptor, keys, times) => {
  expect(await countCalls(keys, (callback) => onKeyboardShortcut(descriptor, callback))).toBe(
    times,
  );
});

it("a shortcut has one key", () => {
  expect(() => onKeyboardShortcut("ctrl+a+b", () => {})).toThrow(
    "only single key combinations are currently supported",
  );
});

// `{Enter>3/}` holds the key down so that it repeats, which still counts once.
it.each([
  ["onEnter", "{Enter}", 1],
  ["onEnter", "{Shift>}{Enter}{/Shift}", 0],
  ["onEnter", "{Enter>3/}", 1],
  ["onEnter", "{Escape}", 0],
  ["onCancel", "{Escape}", 1],
] as const)("%s hears %j %i times", async (name, keys, times) => {
  const on = { onEnter, onCancel }[name];

  expect(await countCalls(keys, on)).toBe(times);
  // Both forms are checked: with a callback alone, which gives a handler, and with the event
  // first, which handles it at once.
  expect(await countCalls(keys, (callback) => (event) => on(event, callback))).toBe(times);
});

it("prevDefault keeps an event to its handler", async () => {
  const outside = vi.fn();
  const inside = vi.fn();
  const stops = [
    addWindowEventListener("keydown", outside),
    addElementEventListener(
      input,
      "keydown",
      prevDefault((event) => inside(event.key)),
    ),
  ];

  await userEvent.keyboard("x");
  for (const stop of stops) {
    stop();
  }

  expect(inside.mock.calls).toEqual([["x"]]);
  // The window hears nothing because the event stops at the input, and the input stays empty
  // because typing the letter was prevented.
  expect(outside).not.toHaveBeenCalled();
  expect(input.value).toBe("");
});

// A Latin letter counts by what it types, wherever the key is, so "w" on `KeyZ` is taken and "z"
// on `KeyW` is not. "ц" is no Latin letter, so there the place of the key decides.
it.each([
  ["w", "KeyW", "KeyW", true],
  ["w", "KeyZ", "KeyW", true], // French
  ["z", "KeyW", "KeyW", false],
  [",", "KeyM", "KeyM", false],
  ["ц", "KeyW", "KeyW", true], // Russian
  ["-", "Minus", "Minus", true],
  ["ArrowLeft", "ArrowLeft", "ArrowLeft", true],
])("takes %j on the key %s for %s: %s", (key, place, code, expected) => {
  expect(isKeyOfCode(code, { key, code: place, altKey: false })).toBe(expected);
});
