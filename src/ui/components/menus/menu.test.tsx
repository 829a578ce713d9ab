import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { menuFeature } from "./feature.ts";
import { Menu } from "./menu.tsx";
import { MenuItem } from "./menu-actions.tsx";

const picked = vi.fn();

const Release = () => {
  const [isOpen, setIsOpen] = useState(false);

  return (
    <>
      <button type="button" id="more">
        More
      </button>
      <Menu
        isOpen={isOpen}
        open={() => setIsOpen(true)}
        close={() => setIsOpen(false)}
        htmlFor="more"
        usePortal
        autoFocus
      >
        {["Upgrade", "Roll back"].map((name) => (
          <MenuItem key={name} icon="refresh" onClick={() => picked(name)}>
            {name}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
};

it("opens beside its opener, and closes by an item, a click elsewhere and Escape", async () => {
  await renderElements(<Release />, menuFeature);
  const menu = page.getByRole("menu");
  const open = async () => {
    await userEvent.click(page.getByRole("button", { name: "More" }));
    await expect.element(menu).toBeVisible();
  };

  await open();
  expect(menu.element().getBoundingClientRect().left).toBe(
    page.getByRole("button", { name: "More" }).element().getBoundingClientRect().left,
  );
  await userEvent.keyboard("{ArrowDown}{Enter}");
  expect(picked.mock.calls).toEqual([["Roll back"]]);
  await expect.element(menu).not.toBeInTheDocument();

  await open();
  await userEvent.keyboard("{Escape}");
  await expect.element(menu).not.toBeInTheDocument();

  await open();
  await userEvent.click(document.body, { position: { x: 300, y: 300 } });
  await expect.element(menu).not.toBeInTheDocument();
});

it("separates items, marks the active one, and opens the pages of links", async () => {
  const openLinkInBrowser = vi.fn(async () => {});
  await renderElements(
    <Menu isOpen open={vi.fn()} close={vi.fn()}>
      <MenuItem active>Current revision</MenuItem>
      <MenuItem spacer />
      <MenuItem href="https://example.com/notes">Release notes</MenuItem>
    </Menu>,
    menuFeature,
    getFeature({
      id: "browser",
      register: (di) =>
        di.register(provide(openLinkInBrowserInjectionToken, () => openLinkInBrowser)),
    }),
  );

  await expect.element(page.getByRole("separator")).toBeInTheDocument();
  await expect
    .element(page.getByRole("menuitem", { name: "Current revision" }))
    .toHaveAttribute("aria-current", "true");
  await userEvent.click(page.getByRole("menuitem", { name: "Release notes" }));
  expect(openLinkInBrowser.mock.calls).toEqual([["https://example.com/notes"]]);
});
