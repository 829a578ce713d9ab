/*
 * Checks in a browser that an open dialog keeps Tab and Shift+Tab inside, that Escape gives the
 * focus back to the button that opened it, and that a double click on that button leaves it open.
 */
import { useState } from "react";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Dialog } from "./dialog.tsx";
import { modalFeature } from "./feature.ts";

const Window = () => {
  const [isOpen, setIsOpen] = useState(false);

  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Open
      </button>
      <Dialog isOpen={isOpen} close={() => setIsOpen(false)}>
        <p>Which one?</p>
        <button type="button">First</button>
        <button type="button">Last</button>
      </Dialog>
    </>
  );
};

const focused = () => document.activeElement?.textContent;

it("has the keyboard for itself until Escape leads back to where the user was", async () => {
  await renderElements(<Window />);
  await userEvent.click(page.getByRole("button", { name: "Open" }));

  await userEvent.keyboard("{Tab}");
  expect(focused()).toBe("First");
  // There are two stops, so this goes from "First" to "Last" and round to "First" again.
  await userEvent.keyboard("{Tab}{Tab}");
  expect(focused()).toBe("First");

  // A click on plain text takes the focus off the buttons, and Shift+Tab still has to land on the
  // last one.
  await userEvent.click(page.getByText("Which one?"));
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
  expect(focused()).toBe("Last");

  await userEvent.click(page.getByText("Which one?"));
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  await expect.poll(focused).toBe("Open");
});

it("stays when a double click opens it", async () => {
  await renderElements(<Window />, modalFeature);
  // The second click comes when the dialog may already be open, and must not count as one beside
  // it.
  await userEvent.dblClick(page.getByRole("button", { name: "Open" }));

  await expect.element(page.getByText("Which one?")).toBeVisible();
});
