/*
 * Tries out tooltips, panels and dragging with gestures in a browser, and with events sent by hand
 * where a single step counts. Handlers write to one mock that is emptied before each test, so
 * comparing its whole list of calls also shows who stayed silent. The two drag contexts belong to
 * the module and outlive a test, so a drag begun in one has to end there.
 */
import { useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getDraggableContext } from "./drag/dragged-items.ts";
import { renderElements } from "./elements.fixture.tsx";
import { Button, ClickableDiv, Div } from "./elements.ts";
import { useClosePopover } from "./plugins/popover.tsx";
import { suppressTooltip } from "./plugins/tooltip.tsx";

const acted = vi.fn();

beforeEach(() => acted.mockReset());

const getTooltips = () =>
  [...document.querySelectorAll("[role=tooltip]")].map((tooltip) => tooltip.textContent);

it("shows the tooltip of the innermost element only, once the pointer rests on it", async () => {
  await renderElements(
    <Div $tooltip="Outer" $padding="m">
      <Div>Outer</Div>
      <Div $tooltip="Inner">Inner</Div>
      <Div $tooltip={suppressTooltip}>Silent</Div>
      <Button $disabled $tooltip="Nothing is selected">
        Remove
      </Button>
    </Div>,
  );

  await userEvent.hover(page.getByText("Inner"));
  // Asked at once, without polling: a tooltip that came with no delay would fail here.
  expect(getTooltips()).toEqual([]);
  await expect.poll(getTooltips).toEqual(["Inner"]);

  await userEvent.hover(page.getByText("Silent"));
  await expect.poll(getTooltips).toEqual([]);
  await userEvent.hover(page.getByText("Outer"));
  await expect.poll(getTooltips).toEqual(["Outer"]);

  await userEvent.hover(page.getByText("Remove"));
  await expect.poll(getTooltips).toEqual(["Nothing is selected"]);

  // The pointer still rests on the button, so it is the key that has to end the tooltip.
  await userEvent.keyboard("a");
  await expect.poll(getTooltips).toEqual([]);
});

it("opens a panel that a click beside it closes, and tells no element around of either", async () => {
  // A component of its own, because the hook has to run where the panel is rendered, not in the
  // body of the test.
  const Panel = () => <Button $onClick={useClosePopover()}>Done</Button>;
  await renderElements(
    <ClickableDiv $onClick={() => acted("outer")}>
      <Button $popover={() => <Panel />}>Open</Button>
    </ClickableDiv>,
  );
  const done = page.getByText("Done");

  await userEvent.click(page.getByText("Open"));
  await userEvent.click(done);
  await expect.element(done).not.toBeInTheDocument();

  await userEvent.click(page.getByText("Open"));
  await expect.element(done).toBeVisible();
  await userEvent.click(document.body, { position: { x: 300, y: 300 } });
  await expect.element(done).not.toBeInTheDocument();

  // React passes clicks on to the elements around in its own tree, even out of a portal, so both
  // the opening and "Done" could have reached the outer handler.
  expect(acted).not.toHaveBeenCalled();
});

/**
 * Both carry strings, so the types would let a tab pass for a file. Only the context tells them
 * apart.
 */
const tabs = getDraggableContext<string>();
const files = getDraggableContext<string>();

it("drops what is dragged only where things of its kind belong", async () => {
  await renderElements(
    <>
      <Div $draggable={tabs.draggable("pods")}>Tab</Div>
      <Div $droppable={files.droppable((item) => acted("files", item))}>Files</Div>
      <Div $droppable={tabs.droppable((item) => acted("tabs", item))}>Tabs</Div>
    </>,
  );

  // Without `exact`, "Tab" would also match "Tabs".
  await userEvent.dragAndDrop(page.getByText("Tab", { exact: true }), page.getByText("Files"));
  await userEvent.dragAndDrop(page.getByText("Tab", { exact: true }), page.getByText("Tabs"));

  await expect.poll(() => acted.mock.calls).toEqual([["tabs", "pods"]]);
});

it("takes what is let go of as soon as it has come over a place", async () => {
  await renderElements(
    <>
      <Div $draggable={tabs.draggable("pods")}>Tab</Div>
      <Div $droppable={files.droppable(acted)}>Files</Div>
      <Div $droppable={tabs.droppable(acted)} onDragOver={() => acted("aimed")}>
        Tabs
      </Div>
    </>,
  );
  const send = (name: string, type: string) =>
    page
      .getByText(name, { exact: true })
      .element()
      .dispatchEvent(
        new DragEvent(type, {
          bubbles: true,
          cancelable: true,
          dataTransfer: new DataTransfer(),
        }),
      );

  send("Tab", "dragstart");
  // `dispatchEvent` gives false when a handler prevented the default, which is how a place accepts
  // a drag in the browser.
  const isTakenBy = (name: string) => !send(name, "dragenter");

  expect(isTakenBy("Files")).toBe(false);
  expect(isTakenBy("Tabs")).toBe(true);
  // No dragover was sent, yet the element's own handler for it has run: entering already counts as
  // being over the place.
  expect(acted.mock.calls).toEqual([["aimed"]]);
  send("Tab", "dragend");
});

it("forgets what was dragged when that is removed meanwhile", async () => {
  // Removes itself at the first drag event. What happens to a detached node no longer bubbles up
  // to React's root, so a dragend can't be counted on to forget the item.
  const Dragged = () => {
    const [isThere, setIsThere] = useState(true);

    return (
      isThere && (
        <Div $draggable={tabs.draggable("pods")} onDrag={() => setIsThere(false)}>
          Tab
        </Div>
      )
    );
  };
  await renderElements(
    <>
      <Div $droppable={tabs.droppable(acted)}>Tabs</Div>
      <Dragged />
      <Div>Elsewhere</Div>
    </>,
  );

  await userEvent.dragAndDrop(page.getByText("Tab", { exact: true }), page.getByText("Elsewhere"));
  await expect.element(page.getByText("Tab", { exact: true })).not.toBeInTheDocument();
  await userEvent.hover(page.getByText("Elsewhere"));
  // A drop with no drag before it: were "pods" still remembered, the handler would get it now.
  page
    .getByText("Tabs")
    .element()
    .dispatchEvent(new DragEvent("drop", { bubbles: true, dataTransfer: new DataTransfer() }));
  // Gives a late call time to come, as a check that nothing was called would pass at once.
  await new Promise((resolve) => setTimeout(resolve, 100));

  expect(acted).not.toHaveBeenCalled();
});
