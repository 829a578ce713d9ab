/*
 * Tests the matching of key presses to accelerators, and the text menus show for them. The rows
 * set the typed character against the physical key, since keyboard layouts disagree on them: the
 * first table holds presses that must match, the second near misses that must not.
 */
import { describe, expect, it } from "vitest";
import { acceleratorText, isPressed } from "./accelerator.ts";

/**
 * Modifiers are found as substrings: "ctrl shift" sets two flags, and the default sets none.
 */
const press = (key: string, code: string, modifiers = "") => ({
  key,
  code,
  ctrlKey: modifiers.includes("ctrl"),
  altKey: modifiers.includes("alt"),
  shiftKey: modifiers.includes("shift"),
  metaKey: modifiers.includes("meta"),
});

describe("accelerators", () => {
  it.each([
    ["CmdOrCtrl+M", press("m", "KeyM", "ctrl")],
    ["Shift+Ctrl+W", press("W", "KeyW", "ctrl shift")],
    ["ctrl+w", press("W", "KeyW", "ctrl")], // caps lock
    ["F5", press("F5", "F5")],
    ["Alt+Left", press("ArrowLeft", "ArrowLeft", "alt")],
    ["Super+Space", press(" ", "Space", "meta")],
    ["Ctrl+Plus", press("+", "Equal", "ctrl shift")], // English
    ["Ctrl+Plus", press("+", "BracketRight", "ctrl")], // German
    ["Ctrl++", press("+", "NumpadAdd", "ctrl")],
    ["Ctrl+-", press("-", "Minus", "ctrl")],
    ["Ctrl+W", press("w", "KeyZ", "ctrl")], // French
    ["Ctrl+1", press("&", "Digit1", "ctrl")], // French
    ["Ctrl+Shift+1", press("!", "Digit1", "ctrl shift")], // English
    ["Ctrl+W", press("ц", "KeyW", "ctrl")], // Russian
  ])("%s is pressed with %o", (accelerator, pressed) => {
    expect(isPressed(accelerator, pressed)).toBe(true);
  });

  // On the French "z" the key code says W, but a typed Latin letter outweighs it. The "-" on
  // Digit6 is likewise not taken for a 6.
  it.each([
    ["Ctrl+W", press("w", "KeyW")],
    ["Ctrl+W", press("W", "KeyW", "ctrl shift")],
    ["Ctrl+W", press("w", "KeyW", "ctrl alt")],
    ["Ctrl+W", press("z", "KeyW", "ctrl")], // French
    ["Ctrl+Q", press("'", "KeyQ", "ctrl")], // Dvorak
    ["Ctrl+6", press("-", "Digit6", "ctrl")], // French
    ["Ctrl+Shift+-", press("-", "Minus", "ctrl")],
    ["F5", press("F5", "F5", "shift")],
    ["Ctrl+1", press("F1", "F1", "ctrl")],
  ])("%s is not pressed with %o", (accelerator, pressed) => {
    expect(isPressed(accelerator, pressed)).toBe(false);
  });

  // Modifiers come out in a fixed order, whatever order they were written in.
  it.each([
    ["Shift+CmdOrCtrl+p", "Ctrl+Shift+P"],
    ["Ctrl+Plus", "Ctrl++"],
    ["Alt+Left", "Alt+Left"],
    ["f5", "F5"],
  ])("shows %s as %s", (accelerator, text) => {
    expect(acceleratorText(accelerator)).toBe(text);
  });
});
