/*
 * Drives the modal stack in a browser through a rename modal that can open two more above itself:
 * one that asks for a yes or no, and one that throws while it renders. Before each test the rename
 * modal is opened for "nginx", and what its promise resolves to lands in the `answered` mock. The
 * tests then look at what the modals below keep, at Escape, focus and clicks beside a modal, and
 * at modals that fail or lose their registration.
 */
import { useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di2 } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { Select } from "#ui/components/select/select.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  openModalInjectionToken,
  useRespondFromModal,
} from "./contracts.ts";
import { modalStackFeature } from "./feature.ts";
import { OpenModals } from "./open-modals.tsx";

const renameKind = getModalKind<[name: string], string>()("rename");
const sureKind = getModalKind<[], boolean>()("sure");
const answered = vi.fn();
/**
 * Set when the feature registers, so that a test can take a modal out of the running container.
 */
let di: Di2;

const openRenameInjectable = getInjectable2({
  id: "open-rename",
  consumptions: [openModalInjectionToken],
  instantiate: (di) => di.inject(openModalInjectionToken.for(renameKind).for(di.scopeIds)),
});

const askWhetherSureInjectable = getInjectable2({
  id: "ask-whether-sure",
  consumptions: [openModalInjectionToken],
  instantiate: (di) => di.inject(openModalInjectionToken.for(sureKind).for(di.scopeIds)),
});

const brokenKind = getModalKind<[]>()("broken");
/**
 * Throws whenever it renders, so a notice takes its place. The modal has no `onClose`, which
 * leaves the notice's Close button as the way out.
 */
const broken = getModalInjectableBunch({
  kind: brokenKind,
  Component: () => {
    throw new Error("No such pod");
  },
});
const openBrokenInjectable = getInjectable2({
  id: "open-broken",
  consumptions: [openModalInjectionToken],
  instantiate: (di) => di.inject(openModalInjectionToken.for(brokenKind).for(di.scopeIds)),
});

const rename = getModalInjectableBunch({
  kind: renameKind,
  // Lets Escape and a click beside the modal close it, with undefined as the answer. `sure` has no
  // such handler, so it stays until one of its buttons answers.
  onClose: () => undefined,
  Component: ({ input: [name] }) => {
    const [text, setText] = useState(name);
    const respond = useRespondFromModal(renameKind);
    const askWhetherSure = useInject(askWhetherSureInjectable);
    const openBroken = useInject(openBrokenInjectable);

    return (
      <div>
        {/* biome-ignore lint/a11y/noAutofocus: dialogs do so */}
        <input autoFocus value={text} onChange={({ target }) => setText(target.value)} />
        <Select options={["a", "b"]} aria-label="colour" />
        <button
          type="button"
          onClick={async () => {
            // This modal stays open while it waits here, so a "No" leads back to the text as it
            // was typed.
            if (await askWhetherSure()) {
              respond(text);
            }
          }}
        >
          Rename
        </button>
        <button type="button" onClick={() => openBroken()}>
          Broken
        </button>
      </div>
    );
  },
});

const sure = getModalInjectableBunch({
  kind: sureKind,
  Component: () => {
    const respond = useRespondFromModal(sureKind);

    return (
      <>
        <button type="button" onClick={() => respond(false)}>
          No
        </button>
        <button type="button" onClick={() => respond(true)}>
          Yes
        </button>
      </>
    );
  },
});

const feature = getFeature({
  id: "renaming",
  register: (container) => {
    di = container;
    container.register(
      rename,
      sure,
      broken,
      openRenameInjectable,
      askWhetherSureInjectable,
      openBrokenInjectable,
    );
  },
  dependencies: [modalStackFeature],
});

const Opener = () => {
  const openRename = useInject(openRenameInjectable);

  return (
    <button type="button" onClick={async () => answered(await openRename("nginx"))}>
      Open
    </button>
  );
};

const click = (name: string) => userEvent.click(page.getByRole("button", { name, exact: true }));

beforeEach(async () => {
  // The mock is shared by all tests, so calls from the one before must not count.
  answered.mockReset();
  await renderElements(
    <>
      <Opener />
      <OpenModals />
    </>,
    feature,
  );
  await click("Open");
});

it("asks above another modal, which keeps what was typed into it", async () => {
  await userEvent.type(page.getByRole("textbox"), "-2");
  await click("Rename");
  // It has to be answered.
  await userEvent.keyboard("{Escape}");
  // Escape has left the question open, or there would be no "No" to press here.
  await click("No");

  await expect.element(page.getByRole("textbox")).toHaveValue("nginx-2");
  expect(answered).not.toHaveBeenCalled();

  await click("Rename");
  await click("Yes");
  expect(answered).toHaveBeenCalledExactlyOnceWith("nginx-2");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  // With both modals gone, the focus is back on the button that opened the first one.
  expect(document.activeElement?.textContent).toBe("Open");
});

it("is left by Escape, once the menu in it is closed", async () => {
  await userEvent.click(page.getByRole("combobox"));
  // The menu uses up this Escape, so the modal is still there afterwards.
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("dialog")).toBeVisible();

  // With nothing focused, the key goes to the body, and it still has to close the modal.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard("{Escape}");

  expect(answered).toHaveBeenCalledExactlyOnceWith(undefined);
});

it("keeps the focus inside, and a text that is selected up to its edge", async () => {
  const input = page.getByRole("textbox").element();
  expect(document.activeElement).toBe(input);
  // The input is the first stop and "Broken" the last, so Shift+Tab wraps from the first to the
  // last, and Tab wraps back again.
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
  expect(document.activeElement?.textContent).toBe("Broken");
  await userEvent.keyboard("{Tab}");
  expect(document.activeElement).toBe(input);

  const layer = page.getByRole("dialog");
  // The press starts in the text box and ends 3 pixels inside the corner of the layer, as when a
  // selection is dragged too far. That must not count as a click beside the modal, whereas the
  // plain click on the same spot below does close it.
  await userEvent.dragAndDrop(page.getByRole("textbox"), layer, {
    targetPosition: { x: 3, y: 3 },
  });
  await expect.element(layer).toBeVisible();

  await userEvent.click(layer, { position: { x: 3, y: 3 } });
  await expect.element(layer).not.toBeInTheDocument();
});

it("can be closed though it fails to render, and leaves the others as they are", async () => {
  await click("Broken");
  await expect.element(page.getByText("This dialog could not be shown.")).toBeVisible();
  await click("Close");

  await expect.element(page.getByRole("textbox")).toHaveValue("nginx");
});

it("says so when what it belongs to is gone", async () => {
  // The modal is open while its registration goes. Its Close button then answers with undefined,
  // so the caller is not left waiting.
  di.deregister(rename);
  await expect.element(page.getByText("This dialog is no longer available.")).toBeVisible();

  await click("Close");

  expect(answered).toHaveBeenCalledExactlyOnceWith(undefined);
});
