/*
 * Checks which button index a message box answers with and how it treats the keyboard around it.
 * Each test asks through main's end of a joined connection, acts on the box in the page, and
 * awaits the promise that carries the index, or undefined once main has taken the box back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { showMessageBox } from "../main/dialogs/message-box.ts";
import { connectPage } from "./connected-page.fixture.tsx";

describe("message box", () => {
  let main: ReturnType<typeof connectPage>;

  beforeEach(() => {
    main = connectPage();
  });

  afterEach(() => main.disconnect());

  const box = (name: string) => page.getByRole("alertdialog", { name });
  const question = { message: "Delete the pod?", buttons: ["Delete", "Keep", "Help"] };

  // Focus starts on the default button, the first unless told otherwise, and wraps round: three
  // Tabs come back to 0, and Shift+Tab goes from 0 to 2. Escape without a `cancelButton` answers
  // with the last button.
  it.each([
    ["{Enter}", {}, 0],
    ["{Enter}", { defaultButton: 1 }, 1],
    ["{Tab}{Enter}", {}, 1],
    ["{Shift>}{Tab}{/Shift}{Enter}", {}, 2],
    ["{Tab}{Tab}{Tab}{Enter}", {}, 0],
    ["{Escape}", {}, 2],
    ["{Escape}", { cancelButton: 1 }, 1],
  ])("answers %s with %o by button %i", async (keys, options, button) => {
    const answer = showMessageBox(main.peer, { ...question, ...options });
    await expect.element(box(question.message)).toBeVisible();
    await userEvent.keyboard(keys);

    await expect(answer).resolves.toBe(button);
  });

  it("goes away without an answer when main takes it back", async () => {
    const taking = new AbortController();
    const answer = showMessageBox(main.peer, question, taking.signal);
    await expect.element(box(question.message)).toBeVisible();
    taking.abort();

    await expect(answer).resolves.toBeUndefined();
    await expect.element(box(question.message)).not.toBeInTheDocument();
    // A signal that has already aborted gives undefined as well, with no user to answer.
    await expect(showMessageBox(main.peer, question, taking.signal)).resolves.toBeUndefined();
  });

  it("is answered one by one where several are open", async () => {
    const first = showMessageBox(main.peer, { message: "First", buttons: ["Yes", "No"] });
    const second = showMessageBox(main.peer, { message: "Second" });
    await expect.element(box("Second")).toBeVisible();

    await userEvent.keyboard("{Escape}");
    // The later box gets the keys first. It has only the default "OK", so Escape answers 0.
    await expect(second).resolves.toBe(0);
    await expect.element(box("First")).toBeVisible();
    await userEvent.keyboard("{Enter}");

    await expect(first).resolves.toBe(0);
  });

  it("is not answered by a key that was held before", async () => {
    const opener = document.body.appendChild(document.createElement("button"));
    const answers: Promise<unknown>[] = [];
    opener.onclick = () => answers.push(showMessageBox(main.peer, question));
    opener.focus();

    // Holds Enter down with repeats: the first press clicks the opener, and the rest must not
    // press the box's default button. The answer 2 shows that Escape decided.
    await userEvent.keyboard("{Enter>20/}");
    await expect.element(box(question.message)).toBeVisible();
    await userEvent.keyboard("{Escape}");

    await expect(answers[0]).resolves.toBe(2);
    opener.remove();
  });

  it("has the keyboard for itself, and gives it back", async () => {
    const field = document.body.appendChild(document.createElement("input"));
    const shortcut = vi.fn();
    field.focus();
    // Stands for a shortcut of the app; neither the "x" nor the Enter typed into the box may reach
    // it.
    window.addEventListener("keydown", shortcut);

    const answer = showMessageBox(main.peer, question);
    await expect.element(box(question.message)).toBeVisible();
    await userEvent.keyboard("x{Enter}");
    await answer;

    expect(shortcut).not.toHaveBeenCalled();
    expect(document.activeElement).toBe(field);
    window.removeEventListener("keydown", shortcut);
    field.remove();
  });
});
