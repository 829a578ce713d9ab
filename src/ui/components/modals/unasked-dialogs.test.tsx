/*
 * Checks in a browser which key presses and clicks count as an answer to a dialog that the user
 * did not ask for. Window draws a text box, a button that opens the question, and the dialog, and
 * puts its opener into a variable of the module, so that a test can also ask without any press.
 * The tests then differ in who opened the dialog and how soon the next press follows.
 */
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { useInject } from "#core/container/components/use-inject.ts";
import { watchWhoAsks } from "#desktop/page/dialogs/leave-typing-out.ts";
import { drawMessageBox } from "#desktop/page/dialogs/message-box.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ControlledConfirmDialog } from "./confirm-dialog.tsx";
import { openConfirmDialogInjectable } from "./confirm-dialog-state.ts";
import { confirmDialogFeature } from "./feature.ts";

/**
 * Gets true for Ok and false for Cancel.
 */
const answer = vi.fn<(confirmed: boolean) => void>();
/**
 * Set when Window renders, so it can be called only after the rendering in beforeEach.
 */
let ask: () => void;

const Window = () => {
  const open = useInject(openConfirmDialogInjectable);
  ask = () => open({ message: "Remove?", ok: () => answer(true), cancel: () => answer(false) });

  return (
    <>
      <textarea aria-label="notes" />
      <button type="button" onClick={ask}>
        Remove…
      </button>
      <ControlledConfirmDialog />
    </>
  );
};

beforeAll(watchWhoAsks);

beforeEach(async () => {
  answer.mockClear();
  await renderElements(<Window />, confirmDialogFeature);
});

/**
 * Opens the question in the middle of typing. The rest of the text, Tab, a space and Enter arrive
 * when the dialog is there already, and any of the last two could press a focused button. It
 * clears the mock first, so a test can use it twice.
 */
const typeUntilAsked = async () => {
  answer.mockClear();
  await userEvent.type(page.getByRole("textbox"), "some");
  ask();
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await userEvent.keyboard(" text{Tab} {Enter}");
  expect(answer).not.toHaveBeenCalled();
};

/**
 * Waits in real time, long enough that the next key is not taken as part of the presses before.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve, 750));

it("takes nothing that the user types on for an answer to a question of somebody else", async () => {
  await typeUntilAsked();
  await pause();
  // The pause alone does not turn these keys into an answer.
  await userEvent.keyboard("{Enter} ");
  expect(answer).not.toHaveBeenCalled();

  await pause();
  // Tab and Shift+Tab bring the focus back to where it was, on Ok as the answer shows. After this
  // move, Enter counts.
  await userEvent.keyboard("{Tab}{Shift>}{Tab}{/Shift}{Enter}");
  await expect.poll(() => answer.mock.calls).toEqual([[true]]);
});

it("leaves the question to who clicks there, and to Escape", async () => {
  await typeUntilAsked();
  // Neither this click nor the Escape below needs a pause before it.
  await userEvent.click(page.getByRole("button", { name: "Ok" }));
  await expect.poll(() => answer.mock.calls).toEqual([[true]]);

  await typeUntilAsked();
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => answer.mock.calls).toEqual([[false]]);
});

it("knows the user from a tool that opened the dialog and is done", async () => {
  const open = page.getByRole("button", { name: "Remove…" });
  // While the body has this attribute, a click counts as one by a tool. It has to be gone before
  // the keys that stand for the user.
  document.body.toggleAttribute("data-tool-pressing", true);
  await userEvent.click(open);
  document.body.toggleAttribute("data-tool-pressing", false);
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await userEvent.keyboard(" {Enter}");
  expect(answer).not.toHaveBeenCalled();

  document.body.toggleAttribute("data-tool-pressing", true);
  await userEvent.click(page.getByRole("button", { name: "Cancel" }));
  document.body.toggleAttribute("data-tool-pressing", false);
  await expect.poll(() => answer.mock.calls).toEqual([[false]]);

  // This time the user opens the dialog, so Enter counts without a pause and adds true after the
  // tool's false.
  await userEvent.click(open);
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => answer.mock.calls).toEqual([[false], [true]]);
});

it("takes no second press for an answer, whether the first opened the question or answered one above", async () => {
  await pause();
  page.getByRole("button", { name: "Remove…" }).element().focus();
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("dialog")).toBeVisible();
  // Follows at once on the Enter that opened the question, like a double press.
  await userEvent.keyboard("{Enter} ");
  const ok = page.getByRole("button", { name: "Ok" });
  // A detail of 2 marks the second click of a double click.
  ok.element().dispatchEvent(new MouseEvent("click", { detail: 2, bubbles: true }));
  expect(answer).not.toHaveBeenCalled();
  await userEvent.click(ok);
  await expect.poll(() => answer.mock.calls).toEqual([[true]]);

  answer.mockClear();
  ask();
  await expect.element(page.getByRole("dialog")).toBeVisible();
  // Lies above the question that is still open. It resolves to the index of the chosen button,
  // here 0 for Quit.
  const chosen = drawMessageBox({ message: "Quit?", buttons: ["Quit", "Cancel"] });
  await pause();
  await userEvent.keyboard("{Enter}");
  expect(await chosen).toBe(0);
  // These keys now meet the question below, too soon after the press that closed the box.
  await userEvent.keyboard("{Enter} ");
  expect(answer).not.toHaveBeenCalled();

  // As if another window had closed by the first press.
  await pause();
  // The pause before would be enough by itself, but the focus event makes the wait begin anew.
  window.dispatchEvent(new FocusEvent("focus"));
  await userEvent.keyboard("{Enter} ");
  expect(answer).not.toHaveBeenCalled();

  await pause();
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => answer.mock.calls).toEqual([[true]]);
});

it("leaves Enter to what lies below a dialog that was closed by Escape, but not one that is still held", async () => {
  const pressed = vi.fn<() => void>();
  const notes = page.getByRole("textbox").element() as HTMLElement;
  notes.addEventListener("keydown", pressed);

  // Opens a box from the text box, closes it by the key, and checks that the focus is back. The
  // pause lets the key count.
  const closeBy = async (key: string) => {
    notes.focus();
    const chosen = drawMessageBox({ message: "Quit?", buttons: ["Quit", "Cancel"] });
    await pause();
    await userEvent.keyboard(`{Tab}${key}`);
    await chosen;
    expect(document.activeElement).toBe(notes);
  };

  await closeBy("{Escape}");
  await userEvent.keyboard("{Enter}");
  expect(pressed).toHaveBeenCalledOnce();

  await closeBy("{Enter}");
  await pause();
  // Stands for the Enter that closed the box and is still held down. It does not reach the text
  // box even after a pause, so the count stays at 1 until a fresh press makes it 2.
  notes.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", repeat: true, bubbles: true }));
  expect(pressed).toHaveBeenCalledOnce();
  await userEvent.keyboard("{Enter}");
  expect(pressed).toHaveBeenCalledTimes(2);
});

it("holds for the questions of main, too", async () => {
  await userEvent.type(page.getByRole("textbox"), "some");
  const chosen = drawMessageBox({ message: "Quit?", buttons: ["Quit", "Cancel"] });
  // Enter and the space come right after typing and are ignored. Escape gives 1, the index of
  // Cancel, where Quit would have given 0.
  await userEvent.keyboard("{Enter} {Escape}");
  expect(await chosen).toBe(1);
});
