/*
 * Checks in a browser how menus open, lead the focus and close, by clicks and keys. Several tests
 * draw `Release`, whose state opens and closes its menu, and find that menu by its role, wherever
 * the portal puts it. Picked items are told to `picked`, whose whole list of calls is compared in
 * order. What is drawn later is awaited with `expect.element` or `expect.poll`, while focus is
 * read once, right after the step that moves it.
 */
import { Activity, type Ref, useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ClickableDiv } from "#ui/elements/elements.ts";
import { menuFeature } from "./feature.ts";
import { Menu, SubMenu } from "./menu.tsx";
import { MenuActions, menuOfActions } from "./menu-actions.tsx";
import { MenuItem } from "./menu-item.tsx";

const picked = vi.fn();
// The tests compare all calls at once, so one left from an earlier test would make the next fail.
beforeEach(() => picked.mockReset());

/**
 * Three items can have focus here: Upgrade, Roll back and Pin. The spacer and the disabled item
 * are passed over, and Pin keeps the menu open by preventing the default of its click.
 */
const Release = ({ ref }: { readonly ref?: Ref<Menu> }) => {
  const [isOpen, setIsOpen] = useState(false);

  return (
    <>
      <button type="button" id="more">
        More
      </button>
      <p>Elsewhere</p>
      <Menu
        ref={ref}
        isOpen={isOpen}
        open={() => setIsOpen(true)}
        close={() => setIsOpen(false)}
        htmlFor="more"
        usePortal
      >
        {["Upgrade", "Roll back"].map((name) => (
          <MenuItem key={name} icon="refresh" onClick={() => picked(name)}>
            {name}
          </MenuItem>
        ))}
        <MenuItem spacer />
        <MenuItem disabled>Delete</MenuItem>
        <MenuItem onClick={(event) => event.preventDefault()}>Pin</MenuItem>
      </Menu>
    </>
  );
};

const focused = () => document.activeElement?.textContent;
/**
 * Looked up anew at each use, so it can be named before there is a menu.
 */
const menu = page.getByRole("menu");

it("opens beside its opener, and closes by an item, a click elsewhere and Escape", async () => {
  await renderElements(<Release />, menuFeature);
  const more = page.getByRole("button", { name: "More" });
  const open = async () => {
    await userEvent.click(more);
    await expect.element(menu).toBeVisible();
  };

  await open();
  // The left edges are equal only while the menu fits: `#place` aligns the right edges instead if
  // left plus width exceeds the window.
  expect(menu.element().getBoundingClientRect().left).toBe(
    more.element().getBoundingClientRect().left,
  );
  // The focus is still on the opener, which hands its keys to the menu. The first arrow finds no
  // focused item and goes to index 0, the second to index 1, Roll back.
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{Enter}");
  expect(picked.mock.calls).toEqual([["Roll back"]]);
  await expect.element(menu).not.toBeInTheDocument();

  await open();
  await userEvent.click(page.getByText("Pin"));
  await expect.element(menu).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(menu).not.toBeInTheDocument();
  // Pin had the focus inside the list, so `close` gives it back to the opener.
  expect(focused()).toBe("More");

  // Each place closes by another way: `onClickOutside`, the opener's own toggle, which
  // `onClickOutside` leaves alone, and `onContextMenu`, which closes even from an item.
  for (const [place, button] of [
    [page.getByText("Elsewhere"), "left"],
    [more, "left"],
    [page.getByText("Upgrade"), "right"],
  ] as const) {
    await open();
    await userEvent.click(place, { button });
    await expect.element(menu).not.toBeInTheDocument();
  }
});

it("stays where it opened when its opener gets another place", async () => {
  const { rerender } = await renderElements(<Release />, menuFeature);
  const more = page.getByRole("button", { name: "More" });
  const getTop = () => menu.element().getBoundingClientRect().top;
  await userEvent.click(more);
  await expect.element(menu).toBeVisible();
  const top = getTop();

  (more.element() as HTMLElement).style.marginTop = "36px";
  // Drawing again runs `#place`, but with the box kept from when the menu opened, so the 36 pixels
  // do not count yet.
  await rerender(<Release />);
  expect(getTop()).toBe(top);

  // A resize drops the kept box, and the opener is measured where it is now.
  window.dispatchEvent(new Event("resize"));
  await expect.poll(getTop).toBe(top + 36);
});

it("keeps Tab among its items, and closes when a shortcut leads elsewhere", async () => {
  await renderElements(
    <>
      <Release />
      <input aria-label="Terminal" />
    </>,
    menuFeature,
  );
  await userEvent.click(page.getByRole("button", { name: "More" }));

  // The first Tab comes from the opener, and `#leadTab` sends it to the first item. After Pin it
  // goes round to Upgrade, and with Shift back to Pin.
  for (const [key, expected] of [
    ["{Tab}", "Upgrade"],
    ["{Tab}", "Roll back"],
    ["{Tab}", "Pin"],
    ["{Tab}", "Upgrade"],
    ["{Shift>}{Tab}{/Shift}", "Pin"],
  ] as const) {
    await userEvent.keyboard(key);
    expect(focused()).toBe(expected);
  }

  const terminal = page.getByLabelText("Terminal");
  // Focused by code, as a click would already close the menu through `onClickOutside`. The focus
  // has moved by the time `close` runs, so the opener does not take it back.
  (terminal.element() as HTMLElement).focus();
  await expect.element(menu).not.toBeInTheDocument();
  await expect.element(terminal).toHaveFocus();
});

it("closes with the tab that it is in", async () => {
  // Replaced by the setter when `Tab` is drawn, so the test can switch the mode from outside.
  let show: (mode: "visible" | "hidden") => void = vi.fn();
  const Tab = () => {
    const [mode, setMode] = useState<"visible" | "hidden">("visible");
    show = setMode;

    return (
      <Activity mode={mode}>
        <Release />
      </Activity>
    );
  };
  await renderElements(<Tab />, menuFeature);
  const more = page.getByRole("button", { name: "More" });
  await userEvent.click(more);
  await expect.element(menu).toBeVisible();

  // Hiding an Activity unmounts its effects but keeps its state. Without the `close` in
  // `componentWillUnmount`, `isOpen` would still be true when the tab is shown again.
  show("hidden");
  await expect.element(menu).not.toBeInTheDocument();
  show("visible");
  // Waits until the tab is back, as before that the missing menu would prove nothing.
  await expect.element(more).toBeVisible();
  await expect.element(menu).not.toBeInTheDocument();
});

it("is opened, and led through its items, by whoever holds it", async () => {
  let held: Menu | null = null;
  const getHeld = () => held as unknown as Menu;
  await renderElements(
    <Release
      ref={(given) => {
        held = given;
      }}
    />,
    menuFeature,
  );

  getHeld().open();
  await expect.element(menu).toBeVisible();

  // With nothing focused, even reverse starts at index 0. Past Pin, index 3 has no item, so the
  // focus stays; `focusNextItem` does not go round.
  for (const [reverse, expected] of [
    [true, "Upgrade"],
    [false, "Roll back"],
    [false, "Pin"],
    [false, "Pin"],
    [true, "Roll back"],
  ] as const) {
    getHeld().focusNextItem(reverse);
    expect(focused()).toBe(expected);
  }

  getHeld().toggle();
  await expect.element(menu).not.toBeInTheDocument();
  expect(getHeld().isClosed).toBe(true);
});

it("separates items, marks the active one, and opens the pages of links", async () => {
  const followed = vi.fn();
  // Keeps the browser from leaving the test page, and notes where the link would have led. It is
  // removed after the click, or it would stop the defaults of later tests too.
  const follow = (event: Event) => {
    event.preventDefault();
    followed((event.target as Element).closest("a")?.href);
  };
  window.addEventListener("click", follow);
  await renderElements(
    <Menu isOpen open={vi.fn()} close={vi.fn()}>
      <MenuItem active>Current revision</MenuItem>
      <MenuItem spacer />
      <MenuItem href="https://example.com/notes">Release notes</MenuItem>
    </Menu>,
    menuFeature,
  );

  await expect.element(page.getByRole("separator")).toBeInTheDocument();
  await expect
    .element(page.getByRole("menuitem", { name: "Current revision" }))
    .toHaveAttribute("aria-current", "true");
  await userEvent.click(page.getByRole("menuitem", { name: "Release notes" }));
  window.removeEventListener("click", follow);
  expect(followed.mock.calls).toEqual([["https://example.com/notes"]]);
});

// Edit takes the focus as the menu opens, which adds Start above it. Start comes last in time but
// first in the page, and the arrows follow the page: after Delete they go round to Start, then
// Edit.
it("leads through the same items on a right click, also to those that come later", async () => {
  const Actions = () => {
    const [isStopped, setIsStopped] = useState(false);

    return (
      <>
        {isStopped && <MenuItem>Start</MenuItem>}
        <MenuItem onFocus={() => setIsStopped(true)}>Edit</MenuItem>
        <MenuItem>Copy</MenuItem>
        <MenuItem>Delete</MenuItem>
      </>
    );
  };
  await renderElements(
    <ClickableDiv $onClick={vi.fn()} $dropDownMenu={menuOfActions(<Actions />)}>
      web
    </ClickableDiv>,
    menuFeature,
  );
  await userEvent.click(page.getByText("web"), { button: "right" });
  await expect.element(page.getByText("Start")).toBeVisible();

  for (const expected of ["Copy", "Delete", "Start", "Edit"]) {
    await userEvent.keyboard("{ArrowDown}");
    expect(focused()).toBe(expected);
  }
});

it.each([false, true])(
  "acts for an object in a row without opening the row, as a toolbar: %s",
  async (toolbar) => {
    const opened = vi.fn();
    await renderElements(
      <ClickableDiv $onClick={opened} style={{ paddingLeft: 200 }}>
        <MenuActions toolbar={toolbar} updateAction={() => picked("Edit")}>
          <MenuItem icon="content_copy" onClick={() => picked("Copy")}>
            Copy
          </MenuItem>
          <MenuItem icon="straighten">
            Scale
            <SubMenu>
              <MenuItem onClick={() => picked("Up")}>Up</MenuItem>
            </SubMenu>
          </MenuItem>
        </MenuActions>
      </ClickableDiv>,
      menuFeature,
    );

    const open = async () => {
      // A toolbar is always drawn, so there is nothing to open.
      if (!toolbar) {
        await userEvent.click(page.getByLabelText("More"));
      }
    };

    await open();
    await expect.element(page.getByText("Up")).not.toBeVisible();
    await userEvent.click(page.getByRole("menuitem", { name: "Copy" }));
    await open();
    // The arrows know Copy, Scale and Edit, and stop at the last. Three steps therefore reach
    // Edit, whether they start at Copy or before it.
    await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{Enter}");
    await open();
    // One step up from Edit is Scale. Up belongs to the SubMenu, so Tab reaches it, not the
    // arrows.
    await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Tab}{Enter}");
    await open();
    await userEvent.hover(page.getByRole("menuitem", { name: "Scale" }));
    await userEvent.click(page.getByText("Up"));

    expect(picked.mock.calls).toEqual([["Copy"], ["Edit"], ["Up"], ["Up"]]);
    expect(opened).not.toHaveBeenCalled();
  },
);
