/*
 * Checks in a real browser where the focus goes when the element that has it closes, is disabled
 * or lies behind a dialog. Each test renders a small page, registers and starts `keepingFocus` in
 * the container that rendering returns, acts as a user would, and looks at the focused element.
 * Its listeners sit on `window` and `document`, outside the rendered page, so each test ends by
 * stopping it. Focus often returns in a timer, which is why many expectations poll.
 */
import { delay } from "es-toolkit";
import { type ReactNode, useState } from "react";
import { expect, it, vi } from "vitest";
import { type Locator, page, userEvent } from "vitest/browser";
import { Dialog } from "#ui/components/modals/dialog.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { keepingFocus } from "./keep-focus.ts";

/** As the mouse does it, wherever the element lies. */
const dispatchClick = (target: Locator) => {
  const element = target.element() as HTMLElement;
  // `click()` moves no focus and sends neither `pointerdown` nor `mouseup`. The focus is therefore
  // moved by hand, and only the `focusin` listener can bring it back.
  element.focus();
  element.click();
};

type Opener = (open: () => void) => ReactNode;

/**
 * One state holds what is shown, so the click on Scale removes the menu in the same render that
 * opens the dialog. The opener stays mounted throughout, ready to get the focus back.
 */
const Window = ({ renderOpener }: { readonly renderOpener: Opener }) => {
  const [shown, setShown] = useState<"menu" | "dialog">();

  return (
    <>
      <button type="button">Before</button>
      {renderOpener(() => setShown("menu"))}
      {shown === "menu" && (
        <div ref={(element) => element?.showPopover()} popover="manual">
          <button type="button" onClick={() => setShown("dialog")}>
            Scale
          </button>
        </div>
      )}
      <Dialog isOpen={shown === "dialog"} close={() => setShown(undefined)}>
        <input />
        <input />
      </Dialog>
    </>
  );
};

// In the tree row both the row and the `div` inside it can take focus by mouse, and a click on the
// text lands on the inner one. `findStop` has to climb from there to the row.
it.each<[of: string, renderOpener: Opener]>([
  [
    "a button",
    (open) => (
      <button type="button" onClick={open}>
        Pod
      </button>
    ),
  ],
  [
    "a row of a tree that has buttons",
    (open) => (
      // biome-ignore lint/a11y/useKeyWithClickEvents: only the mouse opens it here
      <div role="treeitem" tabIndex={-1} onClick={open}>
        <div tabIndex={-1}>
          Pod
          <button type="button" aria-label="Add" />
        </div>
      </div>
    ),
  ],
])("leads back to %s whose menu led to a dialog, whatever was done there", async (_, opener) => {
  const { di } = await renderElements(<Window renderOpener={opener} />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();

  await userEvent.click(page.getByText("Pod"));
  await userEvent.click(page.getByRole("button", { name: "Scale" }));
  await expect.element(page.getByRole("dialog")).toBeVisible();
  // More Tabs than the dialog has inputs. Every loss of focus in a layer replaces that layer's
  // single entry, so however long somebody moves about here, the opener is not pushed out of
  // memory.
  await userEvent.keyboard("{Tab}{Tab}{Tab}{Tab}{Tab}{Tab}{Tab}{Escape}");

  await expect.poll(() => document.activeElement?.textContent).toBe("Pod");
  // The inner `div` of the tree row has the text "Pod" as well, so the text alone would not tell
  // it from the row.
  expect(document.activeElement?.matches('button, [role="treeitem"]')).toBe(true);
  keeping.stop();
});

/**
 * Both answers close the second dialog. They differ in what becomes of Install: "busy" leaves it
 * in place but disabled, "gone" removes it.
 */
const Steps = ({ children }: { readonly children?: ReactNode }) => {
  const [step, setStep] = useState<"first" | "asked" | "busy" | "gone">("first");

  return (
    <>
      <button type="button">Behind</button>
      <Dialog isOpen>
        <p>It is new</p>
        {step !== "gone" && (
          <button type="button" disabled={step === "busy"} onClick={() => setStep("asked")}>
            Install
          </button>
        )}
        {children}
      </Dialog>
      <Dialog isOpen={step === "asked"}>
        {(["busy", "gone"] as const).map((next) => (
          <button key={next} type="button" onClick={() => setStep(next)}>
            {next}
          </button>
        ))}
      </Dialog>
    </>
  );
};

const last = <button type="button">Last</button>;

// The expected text tells which element has the focus. For "busy" it is the whole dialog, so its
// texts run together: "It is new", "Install", "Last". For "gone" the button Last has moved into
// the place of Install and is found there; without it no stop is left, and the topmost dialog
// itself takes over.
it.each([
  { answer: "busy", rest: last, focused: "It is newInstallLast" },
  { answer: "gone", rest: last, focused: "Last" },
  { answer: "busy", rest: undefined, focused: "It is newInstall" },
  { answer: "gone", rest: undefined, focused: "It is new" },
])(
  "stays in a dialog whose button is $answer after its click",
  async ({ answer, rest, focused }) => {
    const { di } = await renderElements(<Steps>{rest}</Steps>);
    di.register(keepingFocus);
    const keeping = await di.inject(keepingFocus.startable);
    await keeping.start();

    await userEvent.click(page.getByRole("button", { name: "Install" }));
    await userEvent.click(page.getByRole("button", { name: answer }));

    await expect.element(page.getByRole("dialog")).toBeVisible();
    await expect
      .poll(
        () =>
          document.activeElement?.closest(".FullScreenModal") && document.activeElement.textContent,
      )
      .toBe(focused);
    keeping.stop();
  },
);

/**
 * Any key removes the first input. The button beside it then stands in its place, but is passed
 * over because it opens a menu and the input was typed in. One level up, the section offers its
 * row before its own input. The row has `aria-haspopup` too, yet only buttons are passed over for
 * it.
 */
const Tabs = () => {
  const [isClosed, setIsClosed] = useState(false);

  return (
    <>
      <div>
        {!isClosed && <input onKeyDown={() => setIsClosed(true)} />}
        <button type="button" aria-label="New tab" aria-haspopup="menu" />
      </div>
      <section>
        <input />
        <div data-row-list>
          <div data-row tabIndex={-1} aria-haspopup="menu" />
        </div>
      </section>
    </>
  );
};

it("leads from a tab that closes to the rows of the next, not to the menu beside it or into the field above them", async () => {
  const { di } = await renderElements(<Tabs />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();

  await userEvent.click(page.getByRole("textbox").first());
  await userEvent.keyboard("{Enter}");

  await expect.poll(() => document.activeElement?.hasAttribute("data-row")).toBe(true);
  keeping.stop();
});

const Layers = () => {
  const [isLeaving, setIsLeaving] = useState(false);

  return (
    <>
      <div inert={isLeaving}>
        <button type="button" onClick={() => setIsLeaving(true)}>
          Dismiss
        </button>
      </div>
      <textarea aria-label="Shell" />
      <Dialog isOpen>
        <p>Are you sure?</p>
        <button type="button">Cancel</button>
        <button type="button">Remove</button>
      </Dialog>
    </>
  );
};

// The first two cases move the focus behind the dialog, which `focusin` answers at once. The third
// leaves it on nothing useful, which is put right after `mouseup`. Remove has to come back, not
// Cancel, the first button.
it.each<[what: string, act: () => unknown]>([
  ["a notice above it is closed", () => dispatchClick(page.getByText("Dismiss"))],
  [
    "a shell behind it takes the focus",
    () => (page.getByLabelText("Shell").element() as HTMLElement).focus(),
  ],
  ["its text is clicked", () => userEvent.click(page.getByText("Are you sure?"))],
])("keeps the keyboard in a dialog when %s", async (_, act) => {
  const { di } = await renderElements(<Layers />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();
  await userEvent.click(page.getByRole("button", { name: "Remove" }));

  await act();

  await expect.element(page.getByRole("button", { name: "Remove" })).toHaveFocus();
  keeping.stop();
});

it("leaves the focus where it is when nothing is clicked that could have it", async () => {
  const { di } = await renderElements(
    <>
      <textarea aria-label="Shell" />
      <p>Ready</p>
    </>,
  );
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();
  const shell = page.getByLabelText("Shell");
  await userEvent.click(shell);

  await userEvent.click(page.getByText("Ready"));
  await expect.element(shell).toHaveFocus();

  // Selected text can be copied.
  await userEvent.dblClick(page.getByText("Ready"));
  // Polling would succeed before the timer set by `mouseup` has run. The wait gives it time to do
  // harm, as focusing the shell again would end the selection.
  await delay(50);
  expect(String(getSelection())).toBe("Ready");
  keeping.stop();
});

/**
 * Set anew at each render, these change the page without a press, so that the menu goes by itself
 * and not by the user's doing.
 */
let removeFirst: () => void;
let ask: () => void;

/**
 * Pressing Second closes an open menu on `pointerdown`, before the click arrives. Delete is
 * focused in a timer because its ref runs before that of the popover around it, when the menu is
 * still hidden.
 */
const Rows = ({ act }: { readonly act: () => void }) => {
  const [shown, setShown] = useState<"rows" | "menu" | "next" | "dialog">("rows");
  removeFirst = () => setShown("next");
  ask = () => setShown("dialog");

  return (
    <>
      {shown !== "next" && (
        <button type="button" onClick={() => setShown("menu")}>
          First
        </button>
      )}
      <button
        type="button"
        onPointerDown={() => shown === "menu" && setShown("rows")}
        onClick={act}
      >
        Second
      </button>
      {shown === "menu" && (
        <div ref={(element) => element?.showPopover()} popover="manual">
          <button
            ref={(element) => void setTimeout(() => element?.focus())}
            type="button"
            onKeyDown={({ key }) => key === "Escape" && setShown("rows")}
          >
            Delete
          </button>
        </div>
      )}
      <Dialog isOpen={shown === "dialog"}>
        <input ref={(element) => element?.focus()} />
      </Dialog>
    </>
  );
};

it("lets no key and no click act on the next row that was meant for the menu of one that has gone", async () => {
  const act = vi.fn();
  const { di } = await renderElements(<Rows act={act} />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();
  await userEvent.click(page.getByText("First"));
  await expect.element(page.getByText("Delete")).toHaveFocus();
  // Escape may close a menu, so its going counts as the user's own doing, and the Tab and Enter
  // that follow are let through.
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByText("First")).toHaveFocus();
  await userEvent.keyboard("{Tab}{Enter}");
  expect(act).toHaveBeenCalledOnce();

  await userEvent.click(page.getByText("First"));
  await expect.element(page.getByText("Delete")).toHaveFocus();
  // An arrow key only moves within a menu. It clears the remembered press, so the removal that
  // follows is not taken for the user's doing, and the next Enter and click are swallowed.
  await userEvent.keyboard("{ArrowDown}");
  removeFirst();
  await expect.element(page.getByText("Second")).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  await userEvent.click(page.getByText("Second"));
  expect(act).toHaveBeenCalledOnce();

  // Has to outlast `longestHurry`, after which keys act on the row again.
  await delay(700);
  await userEvent.keyboard("{Enter}");
  expect(act).toHaveBeenCalledTimes(2);
  keeping.stop();
});

it("leaves the next click and key to who has closed a menu by a click beside it", async () => {
  const act = vi.fn();
  const { di } = await renderElements(<Rows act={act} />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();
  await userEvent.click(page.getByText("First"));
  await expect.element(page.getByText("Delete")).toHaveFocus();

  // `pointerdown` is noted while Delete still has the focus, so the menu counts as closed by the
  // user. The click makes the first call, Enter the second.
  await userEvent.click(page.getByText("Second"));
  await userEvent.keyboard("{Enter}");

  expect(act).toHaveBeenCalledTimes(2);
  keeping.stop();
});

it("lets the user type at once into a dialog that takes the place of a menu", async () => {
  const { di } = await renderElements(<Rows act={() => {}} />);
  di.register(keepingFocus);
  const keeping = await di.inject(keepingFocus.startable);
  await keeping.start();
  await userEvent.click(page.getByText("First"));
  await expect.element(page.getByText("Delete")).toHaveFocus();

  // The menu goes by itself here as well, but the dialog has not lost the focus before and so
  // counts as opened since, not as lying below. Its keys pass, down to the first "a".
  ask();
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  await userEvent.keyboard("anna");

  await expect.element(page.getByRole("textbox")).toHaveValue("anna");
  keeping.stop();
});
