/*
 * Measures how long the editor takes to accept and draw one typed letter in the middle of a long
 * YAML text.
 */
import { expect, test } from "vitest";
import { editor } from "./monaco.ts";

const text = Array.from({ length: 50_000 }, (_, line) => `key-${line}: "a value of 20 letters"`);

test("a letter in a YAML text of 2 MB: at most 50 ms", async ({ bench }) => {
  const element = document.createElement("div");
  element.style.height = "600px";
  document.body.append(element);
  const shown = editor.create(element, { value: text.join("\n"), language: "yaml" });
  expect(shown.getValue().length).toBeGreaterThan(1_700_000);
  shown.setPosition({ lineNumber: 25_000, column: 1 });
  // Brings the edited line into view, so that drawing it is part of what is measured.
  shown.revealLine(25_000);

  await bench("typed and drawn", () => {
    shown.trigger("keyboard", "type", { text: "x" });
    // Reading the whole text after each letter is measured too, and `render(true)` draws at once
    // instead of in the next frame.
    shown.getValue();
    shown.render(true);
  }).run();

  shown.dispose();
});
