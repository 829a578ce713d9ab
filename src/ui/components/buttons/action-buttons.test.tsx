/*
 * Checks that a button ignores clicks while the promise of its action is pending, and takes them
 * again once it has settled.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { PrimaryButton } from "./action-buttons.tsx";

it("begins nothing twice, and can be clicked again afterwards", async () => {
  const first = Promise.withResolvers<void>();
  const trigger = vi.fn(() => first.promise);
  await renderElements(<PrimaryButton $onClick={trigger}>Trigger</PrimaryButton>);
  const button = page.getByRole("button", { name: "Trigger" });

  await userEvent.dblClick(button);
  expect(trigger).toHaveBeenCalledOnce();

  first.resolve();
  // The button attached its own handler to this promise earlier, so it is ready again when the
  // test goes on.
  await first.promise;
  await userEvent.click(button);
  expect(trigger).toHaveBeenCalledTimes(2);
});
