/*
 * Drives the picker in a real browser through one session: opening, choosing, resetting and
 * closing. The steps build on each other, since focus and calendar state carry over.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { DateTimePicker } from "./date-time-picker.tsx";
import { dateTimePickerFeature } from "./feature.ts";

it("lets the user pick a date, take it back, and close the calendar", async () => {
  const picked = vi.fn();
  const pressed = vi.fn();
  await renderElements(
    <Div onKeyDown={({ key }) => pressed(key)}>
      <DateTimePicker selectedDate={new Date(2027, 0, 14)} onChange={picked} />
    </Div>,
    dateTimePickerFeature,
  );
  const reset = page.getByText("Reset", { exact: true });
  const toggle = page.getByRole("button", { name: "Pick a date" });

  // What can't be seen can't be reached either.
  await userEvent.click(toggle);
  await userEvent.click(toggle);
  // The second click has closed the popup but left the focus on the toggle, so Tab would reach
  // Reset next if the closed popup were not inert.
  await userEvent.keyboard("{Tab}{Enter}");
  expect(picked).not.toHaveBeenCalled();

  await userEvent.click(toggle);
  await userEvent.click(page.getByRole("gridcell", { name: /January 20/ }));
  await userEvent.click(reset);
  // Reset reports null, which the optional call turns into undefined.
  expect(picked.mock.calls.map(([date]) => date?.getDate())).toEqual([20, undefined]);

  await userEvent.keyboard("{Escape}");
  // The surrounding element stands for a dialog that would close on the same key.
  expect(pressed).not.toHaveBeenCalledWith("Escape");
  await expect.element(toggle).toHaveFocus();
  await expect.element(page.getByText("January 2027")).not.toBeInTheDocument();
});
