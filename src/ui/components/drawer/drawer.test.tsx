import { delay } from "es-toolkit";
import { observable } from "mobx";
import { Activity, type ReactNode, useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Dialog } from "#ui/components/modals/dialog.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { Drawer } from "./drawer.tsx";
import { drawerFeature } from "./feature.ts";
import { DrawerItem, DrawerItemLabels } from "./rows.tsx";

const copied = vi.fn();
/**
 * Wider than the 400 pixel view on purpose, so that the limit of 90% comes into play.
 */
const size = observable.box(500);

/**
 * Offers just the part of a persisted value that the drawer reads: reactive.current(), which
 * returns the box.
 */
const services = getFeature({
  id: "services",
  register: (di) =>
    di.register(
      provide(copyToClipboardInjectionToken, () => copied),
      provide(
        getPersistedInjectionToken,
        () => () => ({ reactive: { current: () => size } }) as never,
      ),
    ),
  dependencies: [drawerFeature],
});

/**
 * The relative position makes this element the one that the drawer is placed in and measured
 * against. Its content is higher than the view, so there is something to scroll.
 */
const PodDetails = ({
  title,
  width = 400,
}: {
  readonly title: string;
  readonly width?: number;
}) => {
  const [isOpen, setIsOpen] = useState(true);

  return (
    <Div $style={{ position: "relative", width, height: 300 }}>
      <Drawer title={title} open={isOpen} onClose={() => setIsOpen(false)}>
        <Div $style={{ minHeight: 1000 }}>Details</Div>
      </Drawer>
    </Div>
  );
};

it("slides in with what can be copied, and leaves on Escape", async () => {
  await renderElements(<PodDetails title="Pod: nginx-1" />, services);

  // The copy button comes before the close button in the title bar, so it is the first.
  await userEvent.click(page.getByRole("button").first());
  expect(copied).toHaveBeenCalledExactlyOnceWith("nginx-1");

  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByText("Details")).not.toBeInTheDocument();
});

// Escape closes the drawer from outside any tab panel and from a checkbox in its own. A text field
// keeps the key, and so does a panel that doesn't contain the drawer, even when both lie in the
// same outer panel.
it.each([
  ["Navigator", "closes"],
  ["Selected", "closes"],
  ["Search", "stays"],
  ["Other tab", "stays"],
])("is asked by Escape from %j, and %s", async (place, outcome) => {
  await renderElements(
    <>
      <button type="button">Navigator</button>
      <div role="tabpanel">
        <input type="checkbox" aria-label="Selected" />
        <input aria-label="Search" />
        <PodDetails title="Pod: nginx-1" />
        <div role="tabpanel">
          <button type="button">Other tab</button>
        </div>
      </div>
    </>,
    services,
  );
  // Without this wait, the drawer could take the focus back at the end of its slide, after the
  // test has moved it.
  await expect.poll(() => document.activeElement?.className).toContain("drawer-content");

  const element = page.getByText(place).or(page.getByLabelText(place)).first().element();
  (element as HTMLElement).focus();
  await userEvent.keyboard("{Escape}");
  // That something stays can't be polled for, so a closing drawer gets time to disappear first.
  await delay(300);

  expect(page.getByText("Details").elements()).toHaveLength(outcome === "closes" ? 0 : 1);
});

it("leads back to what had the focus before", async () => {
  await renderElements(
    <>
      <button type="button">First</button>
      <button type="button" ref={(row) => row?.focus()}>
        nginx-1
      </button>
      <PodDetails title="Pod: nginx-1" />
    </>,
    services,
  );
  await expect.poll(() => document.activeElement?.className).toContain("drawer-content");

  // The row was focused through its ref before the drawer took over, and the drawer remembered it
  // as the element to return to.
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByText("Details")).not.toBeInTheDocument();
  await expect.element(page.getByText("nginx-1").first()).toHaveFocus();
});

it("leaves the focus in a dialog that is opened while it slides in", async () => {
  await renderElements(
    <>
      <PodDetails title="Pod: nginx-1" />
      <Dialog isOpen>
        <input aria-label="Port" autoFocus />
      </Dialog>
    </>,
    services,
  );

  // Long enough for the slide to end, which is when the drawer would take the focus if it ignored
  // the dialog.
  await delay(500);
  await expect.element(page.getByLabelText("Port")).toHaveFocus();
});

// A hidden Activity keeps DOM and state but stops effects, which run again when it is shown. If
// the drawer treated that as a new entrance, it would scroll its content to the top.
it("is as the user has left it when its tab is shown again", async () => {
  const Tab = () => {
    const [isShown, setIsShown] = useState(true);

    return (
      <>
        <button type="button" onClick={() => setIsShown(!isShown)}>
          Other tab
        </button>
        <Activity mode={isShown ? "visible" : "hidden"}>
          <PodDetails title="Pod: nginx-1" />
        </Activity>
      </>
    );
  };
  await renderElements(<Tab />, services);
  const content = document.querySelector(".drawer-content") as HTMLElement;
  // The end of the slide scrolls to 0, so the position may be set only afterwards.
  await expect.poll(() => document.activeElement).toBe(content);
  content.scrollTo(0, 100);

  await userEvent.click(page.getByText("Other tab"));
  await userEvent.click(page.getByText("Other tab"));
  // For longer than it takes to slide in.
  await delay(200);

  expect(content.scrollTop).toBe(100);
});

it("is resized within its view", async () => {
  await renderElements(<PodDetails title="" />, services);
  const drawer = document.querySelector(".Drawer") as HTMLElement;
  // The anchor travels with the drawer, so it can be grabbed reliably only at rest.
  await expect.poll(() => drawer.getAnimations()).toEqual([]);
  // The stored 500 pixels are cut to 90% of 400.
  expect(drawer.offsetWidth).toBe(360);

  const anchor = page.elementLocator(drawer.querySelector(".ResizingAnchor") as Element);
  await userEvent.dragAndDrop(anchor, page.getByText("Details"), {
    sourcePosition: { x: 6, y: 100 },
    targetPosition: { x: 30, y: 100 },
  });

  // The drag has to count from the 360 pixels that are seen. From the stored 500, 30 less would be
  // 470, still cut to 360, and the drawer would not seem to move.
  expect(drawer.offsetWidth).toBe(330);
});

it("takes its size again after a view that was too small for it", async () => {
  // Read and not assumed to be 500, because the resizing above writes to the same box.
  const before = size.get();
  await renderElements(<PodDetails title="" width={200} />, services);
  await expect.element(page.getByText("Details")).toBeVisible();

  // The drawer was at most 180 pixels wide there, but that limit is a matter of style and must not
  // be stored.
  expect(size.get()).toBe(before);
});

const long = { app: "a".repeat(30), tier: "b".repeat(30) };

// Zero is falsy like null and the empty text, yet it is a value to show and must not become a
// dash.
it.each<[what: string, row: ReactNode, text: string]>([
  ["nothing", <DrawerItem name="Node">{null}</DrawerItem>, "Node—"],
  ["an empty text", <DrawerItem name="Node">{""}</DrawerItem>, "Node—"],
  ["zero", <DrawerItem name="Restarts">{0}</DrawerItem>, "Restarts0"],
  ["short labels", <DrawerItemLabels name="Labels" labels={{ a: "1", b: "2" }} />, "Labelsa=1b=2"],
  ["long labels", <DrawerItemLabels name="Labels" labels={long} />, "Labels2 Labels"],
  ["no labels", <DrawerItemLabels name="Labels" labels={{}} />, ""],
])("shows %s in a row", async (_, row, text) => {
  await renderElements(<Div data-testid="row">{row}</Div>, services);

  await expect.element(page.getByTestId("row")).toHaveTextContent(text);
});
