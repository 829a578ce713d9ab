/*
 * Tests the editor panel in a real browser, with actual layout, keys and focus. The first test
 * walks through search matches and compares positions on the screen; the second resizes the dock
 * while the focus is in different places. A replaced resize subscription lets the tests trigger a
 * resize by calling a function.
 */
import { noop } from "es-toolkit";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { editorsFeature } from "#ui/components/code-editor/code-editor.fixture.ts";
import { Dialog } from "#ui/components/modals/dialog.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { dockTabTakesFocusContext, onResizeInjectionToken } from "#workspace/dock/contracts.ts";
import { EditorPanel } from "../contracts.ts";
import { editorPanelInjectable, editorPanelStylesheet } from "./editor-panels.tsx";

/**
 * Holds the callback that the panel subscribed last, and does nothing while there is none.
 */
let resize: () => void = noop;

const feature = getFeature({
  id: "editor-panels",
  register: (di) =>
    di.register(
      editorPanelInjectable,
      editorPanelStylesheet,
      getInjectable({
        id: "on-resize",
        injectionToken: onResizeInjectionToken,
        instantiate: () => (callback) => {
          resize = callback;

          return () => {
            resize = noop;
          };
        },
      }),
    ),
  dependencies: [editorsFeature],
});

it("shows the search below the text, and never covers what it finds", async () => {
  // Sixty lines don't fit into a height of 250 pixels, so stepping through the matches has to
  // scroll.
  const text = Array.from({ length: 60 }, (_, line) => `needle${line}: 1`).join("\n");
  await renderElements(
    <div style={{ display: "flex", height: 250 }}>
      <EditorPanel tabId="a" dockId="dock" value={text} onChange={noop} onError={noop} />
    </div>,
    feature,
  );

  // Puts the caret into the fourth line, which decides the match that the search starts from.
  await userEvent.click(page.getByText("needle3"));
  await userEvent.keyboard("{Control>}f{/Control}");
  const search = page.getByRole("textbox", { name: "Find", exact: true });
  await expect.element(search).toHaveFocus();
  await userEvent.keyboard("needle");

  const editor = document.querySelector(".EditorPanel")?.getBoundingClientRect() as DOMRect;
  const getSearch = () => document.querySelector(".find-widget")?.getBoundingClientRect();
  await expect.poll(() => getSearch()?.bottom).toBe(editor.bottom);

  const getCount = () => document.querySelector(".matchesCount")?.textContent;

  // From the fourth line, typing finds the fifth match, so the first Enter leads to "6 of 60". The
  // loop goes on to the nineteenth, beyond the lines visible at first.
  for (let found = 6; found < 20; found++) {
    await userEvent.keyboard("{Enter}");
    await expect.poll(getCount).toBe(`${found} of 60`);
    const match = document.querySelector(".currentFindMatch")?.getBoundingClientRect();
    // The match has to end above the top edge of the search, or it would be covered.
    expect(match?.bottom).toBeLessThan(getSearch()?.top as number);
  }
});

it("takes the focus when its dock has it and is resized, but not from a dialog or a field", async () => {
  const Example = ({ asks, hasFocus }: Record<"asks" | "hasFocus", boolean>) => (
    <>
      <dockTabTakesFocusContext.Provider value={hasFocus}>
        <EditorPanel tabId="a" dockId="dock" value="kind: Pod" onChange={noop} onError={noop} />
      </dockTabTakesFocusContext.Provider>
      <input aria-label="Search" />
      <Dialog isOpen={asks}>
        <input aria-label="Port" autoFocus />
      </Dialog>
    </>
  );
  const { rerender } = await renderElements(<Example asks hasFocus />, feature);
  await expect.element(page.getByText("Pod")).toBeVisible();
  const port = page.getByLabelText("Port");

  // The dock has the focus here, yet the field in the open dialog must keep it.
  resize();
  await expect.element(port).toHaveFocus();

  await rerender(<Example asks={false} hasFocus />);
  await expect.element(port).not.toBeInTheDocument();
  await expect
    .poll(() => {
      // Resizes again on each poll, because the focus may not be free at once after the dialog has
      // closed.
      resize();

      return document.activeElement?.closest(".MonacoEditor");
    })
    .toBeTruthy();

  const search = page.getByLabelText("Search");
  await userEvent.click(search);
  resize();
  await expect.element(search).toHaveFocus();

  await rerender(<Example asks={false} hasFocus={false} />);
  // With no field focused, nothing but the context's false value is left to keep the editor from
  // taking the focus.
  (document.activeElement as HTMLElement).blur();
  resize();
  expect(document.activeElement).toBe(document.body);
});
