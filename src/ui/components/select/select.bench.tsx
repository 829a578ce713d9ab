/*
 * Measures how long one ArrowDown takes in an open select with 5,000 options, from the event to
 * the updated page.
 */
import { flushSync } from "react-dom";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { selectFeature } from "./feature.ts";
import { Select } from "./select.tsx";

test("a key in a select with 5,000 options: at most 50 ms", async ({ bench }) => {
  const options = Array.from({ length: 5_000 }, (_, number) => `namespace-${number}`);
  await renderElements(<Select options={options} />, selectFeature);
  await userEvent.click(page.getByRole("combobox"));
  await expect.element(page.getByRole("option").first()).toBeVisible();
  const field = page.getByRole("combobox").element();

  await bench("to the next option", () => {
    const before = field.getAttribute("aria-activedescendant");
    // Makes React draw before the call returns, so the work counts towards the run and the
    // attribute is current below.
    flushSync(() =>
      field.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowDown", bubbles: true })),
    );

    // A key that moves nothing would give a meaningless time.
    if (field.getAttribute("aria-activedescendant") === before) {
      throw new Error(`Still at ${before}`);
    }
  }).run();
});
