/*
 * Sends key presses and clicks to one shared element and counts what the handlers let through.
 * onTrigger gets its callback alone and so gives a listener; onMiddleClick gets the event too and
 * acts at once.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { onMiddleClick, onTrigger } from "./triggers.ts";

const item = document.createElement("div");
item.tabIndex = 0;
item.innerHTML = "Item <input>";

const trigger = vi.fn();
const clickItem = vi.fn();
item.addEventListener("keydown", onTrigger(trigger));
item.addEventListener("auxclick", (event) => onMiddleClick(event, clickItem));

beforeEach(() => document.body.append(item));

afterEach(() => {
  item.remove();
  vi.clearAllMocks();
});

// {Enter>3/} repeats the key while it is held, and repeats are skipped, hence 1. A blank typed in
// the input has another target than the listening div, so it stays with the field.
it.each([
  ["div", "{Enter}", 1],
  ["div", " ", 1],
  ["div", "x", 0],
  ["div", "{Control>}{Enter}{/Control}", 0],
  ["div", "{Shift>} {/Shift}", 0],
  ["div", "{Enter>3/}", 1],
  ["input", "{Enter}", 1],
  ["input", " ", 0],
])("in the %s, %j triggers %i times", async (selector, keys, times) => {
  document.querySelector<HTMLElement>(selector)?.focus();
  await userEvent.keyboard(keys);

  expect(trigger).toHaveBeenCalledTimes(times);
});

it("acts on the middle button alone", async () => {
  await userEvent.click(item, { button: "right" });
  await userEvent.click(item, { button: "middle", modifiers: ["Shift"] });
  expect(clickItem).not.toHaveBeenCalled();

  await userEvent.click(item, { button: "middle" });
  expect(clickItem).toHaveBeenCalledOnce();
});
