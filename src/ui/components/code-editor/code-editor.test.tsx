/*
 * Drives the editors in a real browser page and checks what they draw, report and leave to the
 * page. Most tests render with the fixture's feature, wait until the editor has focus or has drawn
 * its text, type by the keyboard, and read the result back from the DOM. Waiting comes first
 * because the editor is loaded and drawn asynchronously. Texts are kept by id beyond the life of a
 * component, so each test uses ids of its own.
 */
import { runInAction } from "mobx";
import { Activity, type ComponentProps, useRef, useState } from "react";
import { expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getContrast } from "#testing/contrast.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { editorsFeature, fontSize, tabSize } from "./code-editor.fixture.ts";
import type { EditorHandle } from "./contracts.ts";
import { MonacoDiffEditor } from "./monaco-diff-editor.tsx";
import { MonacoEditor } from "./monaco-editor.tsx";
import { disposeOfTextModel } from "./text-models.ts";

/** A colour as it looks on those before it. */
const toPixel = (...colors: readonly string[]) => {
  // One pixel is painted with the colours in turn, so a half transparent colour blends with what
  // lies below, and any CSS notation ends as four bytes: red, green, blue and alpha. Black
  // followed by white at half opacity gives a middle grey of about 128, 128, 128, 255.
  const context = new OffscreenCanvas(1, 1).getContext("2d") as OffscreenCanvasRenderingContext2D;

  for (const color of colors) {
    context.fillStyle = color;
    context.fillRect(0, 0, 1, 1);
  }

  return [...context.getImageData(0, 0, 1, 1).data];
};

/**
 * Sees only the lines that are drawn, in the order of the DOM. The editor draws blanks as
 * non-breaking spaces, which are turned back so that tests can compare with ordinary ones.
 */
const getText = () =>
  [...document.querySelectorAll(".view-line")]
    .map((line) => line.textContent.replaceAll("\u00a0", " "))
    .join("\n");

/**
 * The key makes React remove one editor and create another at each switch, so whatever survives
 * the switch was kept outside the component.
 */
const Tabs = () => {
  const [tab, setTab] = useState("a");

  return (
    <>
      <button type="button" onClick={() => setTab(tab === "a" ? "b" : "a")}>
        Other tab
      </button>
      <MonacoEditor key={tab} id={tab} value={`${tab}: 1`} autoFocus />
    </>
  );
};

it("keeps the text of each id, and where the user is in it", async () => {
  await renderElements(<Tabs />, editorsFeature);
  const goToOtherTab = () => userEvent.click(page.getByText("Other tab"));
  await expect.poll(getText).toBe("a: 1");

  // Turns "a: 1" into "a: 123" and leaves the cursor at its end, which the return to this tab must
  // restore.
  await userEvent.keyboard("{End}23");
  await goToOtherTab();
  await expect.poll(getText).toBe("b: 1");
  await goToOtherTab();
  // No key moves the cursor here. Had its place been lost, the 4 would not land behind "a: 123".
  await userEvent.keyboard("4");
  await expect.poll(getText).toBe("a: 1234");

  // The text is disposed of while the other tab is shown. On the way back there is none under the
  // id, so the editor starts from its value again and the typed digits are gone.
  await goToOtherTab();
  disposeOfTextModel("a");
  await goToOtherTab();
  await expect.poll(getText).toBe("a: 1");
});

it("tells what is wrong once the user pauses, and follows the settings", async () => {
  const changed = vi.fn();
  const failed = vi.fn();
  await renderElements(
    <MonacoEditor
      id="c"
      value=""
      autoFocus
      options={{ tabFocusMode: false }}
      onChange={changed}
      onError={failed}
    />,
    editorsFeature,
  );
  // Keys pressed before the editor has focus would not reach it.
  await expect.element(page.getByRole("textbox")).toHaveFocus();

  await userEvent.keyboard("a: b: c");
  // Expects exactly one report for all the keys: each change starts the delay of the check anew,
  // so only the finished text is checked.
  await expect.poll(() => failed.mock.calls).toEqual([[expect.stringMatching(/^Nested mappings/)]]);
  // The editor passes the change event as a second argument, so only the first is compared.
  expect(changed.mock.lastCall?.[0]).toBe("a: b: c");

  // Nothing is rendered anew for this: the change reaches the open editor through the autorun in
  // `useOptionUpdates`.
  runInAction(() => fontSize.set(20));
  await expect
    .poll(() => getComputedStyle(document.querySelector(".view-lines") as Element).fontSize)
    .toBe("20px");

  // Empties the text, so that what Tab inserts stands alone: four blanks for a tab size of 4. It
  // inserts them only because the options above turn off `tabFocusMode`, which is on by default.
  runInAction(() => tabSize.set(4));
  await userEvent.keyboard("{Control>}a{/Control}{Delete}{Tab}d");
  await expect.poll(getText).toBe("    d");
});

it("follows the settings also once it is shown again with a new text", async () => {
  // As in a tab, it is not drawn anew for that.
  const shown = <MonacoEditor id="t" value="" autoFocus options={{ tabFocusMode: false }} />;
  const Tab = ({ mode }: Pick<ComponentProps<typeof Activity>, "mode">) => (
    <Activity mode={mode}>{shown}</Activity>
  );
  const { rerender } = await renderElements(<Tab mode="visible" />, editorsFeature);
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  // Hiding runs the cleanup of the effects, which disposes of the editor, but keeps the component
  // and its refs. Showing it again runs the effects without new props.
  await rerender(<Tab mode="hidden" />);
  disposeOfTextModel("t");
  await rerender(<Tab mode="visible" />);
  await expect.element(page.getByRole("textbox")).toHaveFocus();

  // Three blanks show that the tab size is applied to the text made on the second showing, not to
  // the one disposed of above.
  runInAction(() => tabSize.set(3));
  await userEvent.keyboard("{Tab}d");
  await expect.poll(getText).toBe("   d");
});

it("leaves Tab to who goes through the view by the keyboard", async () => {
  await renderElements(
    <>
      <MonacoEditor id="e" value="a: 1" autoFocus />
      <button type="button">Save</button>
    </>,
    editorsFeature,
  );
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  // No options are given here, so the `tabFocusMode` of `fixedOptions` holds, and the key moves
  // the focus instead of changing the text.
  await userEvent.keyboard("{Tab}");

  await expect.element(page.getByText("Save")).toHaveFocus();
  expect(getText()).toBe("a: 1");
});

it("leaves Control and K to the window", async () => {
  // The event reaches the window after the editor has had it, so `defaultPrevented` tells whether
  // the editor took the key. Control alone also calls this, and returns false.
  const press = vi.fn((event: KeyboardEvent) => event.key === "k" && !event.defaultPrevented);
  window.addEventListener("keydown", press);
  onTestFinished(() => window.removeEventListener("keydown", press));
  await renderElements(<MonacoEditor id="k" value="a: 1" autoFocus />, editorsFeature);
  await expect.element(page.getByRole("textbox")).toHaveFocus();

  await userEvent.keyboard("{Control>}k{/Control}");

  expect(press).toHaveLastReturnedWith(true);
});

it("compares texts, of which the user changes the later one", async () => {
  // Holds the later text as state: what the user types goes out by `onChange` and comes back as
  // `modified`, equal to what the editor has, while Reset brings in a different one.
  const Comparison = () => {
    const handle = useRef<EditorHandle>(null);
    const [text, setText] = useState("a: 2");

    return (
      <>
        <button type="button" onClick={() => handle.current?.focus()}>
          Edit
        </button>
        <button type="button" onClick={() => setText("a: 3")}>
          Reset
        </button>
        <MonacoDiffEditor
          ref={handle}
          id="d"
          original="a: 1"
          modified={text}
          onChange={setText}
          style={{ height: 100, width: 1000 }}
        />
        <output>{text}</output>
      </>
    );
  };
  await renderElements(<Comparison />, editorsFeature);
  await expect.poll(getText).toBe("a: 1\na: 2");

  await userEvent.click(page.getByText("Edit"));
  await userEvent.keyboard("{Control>}{End}{/Control}0");
  // The text stands in the editor and in the output behind it. The last match is the output, which
  // shows that the change arrived in the state.
  await expect.element(page.getByText("a: 20").last()).toBeVisible();
  await userEvent.click(page.getByText("Reset"));
  await expect.poll(getText).toBe("a: 1\na: 3");

  // The text of a tab is gone before the tab is.
  disposeOfTextModel("d");
  // Both sides become empty, though only the id of the later text was given.
  await expect.poll(getText).toBe("");
});

it.each(["clouds-midnight", "vs"])("has readable texts in the theme %s", async (theme) => {
  // Has many kinds of token, and brackets nested four deep, as the editor colours brackets by
  // their depth.
  const value = [
    "# comment",
    "kind: &anchor Secret",
    "data: {of: [1, true, null, 'text', [[2]]]}",
    "tag: !!str x",
    "date: 2027-01-01",
    "",
  ];
  await renderElements(
    <MonacoEditor id={theme} theme={theme} value={value.join("\n")} style={{ height: 300 }} />,
    editorsFeature,
  );
  // Once it is coloured, it is a text by itself.
  await expect.element(page.getByText("true", { exact: true })).toBeVisible();
  await expect.element(page.getByText("{", { exact: true })).toBeVisible();
  const background = getComputedStyle(
    document.querySelector(".monaco-editor-background") as Element,
  );

  // Line numbers may be fainter than the text. The loop checks nothing where a selector finds
  // nothing, so the waiting above has to stay before it.
  for (const [texts, least] of [
    [".view-line span span", 4.5],
    [".line-numbers", 3],
  ] as const) {
    for (const text of document.querySelectorAll(texts)) {
      // Colours may be partly transparent, so both are compared as they look on the background.
      const contrast = getContrast(
        toPixel(background.backgroundColor, getComputedStyle(text).color),
        toPixel(background.backgroundColor),
      );
      expect(contrast, `${text.textContent} ${text.className}`).toBeGreaterThan(least);
    }
  }
});
