/*
 * Drives real menus in a browser page by pointer and keyboard, and judges them by the rows in the
 * document, the focused text and the recorded actions. A small feature contributes rows to a pod
 * menu, to the menu that its Copy row opens, and to one whose answer comes from a mock. The tests
 * render that feature afresh, open a menu from one of two buttons, then change something while it
 * is open. The two mocks are shared by the tests, so they are reset before each.
 */
import { runInAction } from "mobx";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { watchWhoAsks } from "#desktop/page/dialogs/leave-typing-out.ts";
import {
  DropDownMenuAction,
  DropDownMenuSubMenu,
} from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Button, Div } from "#ui/elements/elements.ts";
import {
  closeDropDownMenuInjectionToken,
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "./contracts.ts";
import { dropDownMenuFeature } from "./feature.ts";

type Pod = { readonly name: string };

const podMenuKind = getDropDownMenuKind<Pod>()("pod-menu");
const copyMenuKind = getDropDownMenuKind<Pod>()("copy-menu");
const slowMenuKind = getDropDownMenuKind()("slow-menu");

const acted = vi.fn();
const slow = vi.fn<() => Promise<readonly string[]>>();

beforeEach(() => {
  acted.mockReset();
  slow.mockReset();
});
afterEach(() => vi.restoreAllMocks());

/**
 * The name serves both as the row's text and as the argument recorded, so a test can tell which
 * row acted.
 */
const getAction = (name: string) => (
  <DropDownMenuAction $onClick={() => acted(name)}>{name}</DropDownMenuAction>
);

const menusFeature = getFeature({
  id: "menus",
  register: (di) =>
    di.register(
      getDropDownMenuItemInjectableBunch({
        id: "delete",
        kind: podMenuKind,
        orderNumber: 30,
        Component: ({ data }) => getAction(`Delete ${data.name}`),
      }),
      getDropDownMenuItemInjectableBunch({
        id: "broken",
        kind: podMenuKind,
        orderNumber: 10,
        Component: () => {
          // With the lowest order number this row would come first. The tests expect Copy and
          // Delete web without it, so one failing row must not take the others down.
          throw new Error("An extension that fails");
        },
      }),
      getDropDownMenuItemInjectableBunch({
        id: "copy",
        kind: podMenuKind,
        orderNumber: 20,
        Component: ({ data }) => (
          <DropDownMenuSubMenu menu={dropDownMenu(copyMenuKind, { data })}>
            Copy
          </DropDownMenuSubMenu>
        ),
      }),
      getDropDownMenuItemInjectableBunch({
        id: "evict",
        kind: podMenuKind,
        // The tests open the menu for a pod named web, so this is false and Evict never counts
        // among the expected rows.
        isVisible: ({ name }) => name !== "web",
        Component: () => getAction("Evict"),
      }),
      getDropDownMenuItemInjectableBunch({
        id: "copy-name",
        kind: copyMenuKind,
        Component: () => getAction("Name"),
      }),
      getDropDownMenuItemsInjectableBunch({
        id: "slow",
        kind: slowMenuKind,
        // The mock is called when the menu asks for its rows, and its ids become rows. A test thus
        // decides when they come, how many there are, or that the request fails.
        instantiate: () => async () =>
          (await slow()).map((id) => ({ id, Component: () => getAction(id) })),
      }),
    ),
  dependencies: [dropDownMenuFeature],
});

const renderMenus = () =>
  renderElements(
    <Div $flex={{ gap: "m" }}>
      <Button $dropDownMenu={dropDownMenu(podMenuKind, { data: { name: "web" } })}>Pod</Button>
      <Button $dropDownMenu={dropDownMenu(slowMenuKind)}>Slow</Button>
    </Div>,
    menusFeature,
  );

const getFocusedText = () => document.activeElement?.textContent;
/**
 * Searches the whole document, so rows of an open submenu count too, and an empty list means that
 * no menu shows rows.
 */
const getRows = () =>
  [...document.querySelectorAll("[role=menuitem]")].map((row) => row.textContent);

it("is used by keyboard alone, into the menu of a row and back", async () => {
  await renderMenus();
  // The pointer rests where the menu will be.
  await userEvent.click(page.getByText("Pod"));
  await userEvent.hover(page.getByText("Delete web"));
  await userEvent.keyboard("{Escape}");
  await expect.poll(getRows).toEqual([]);
  // The pointer still rests where Delete web will reappear, yet Enter must put the focus on Copy,
  // the first row that works.
  page.getByText("Pod").element().focus();

  // Pairs a key with the text focused after it. Delete web is the last row, so the arrow down from
  // there wraps round to Copy. Tab moves nothing, and Escape inside the submenu closes both menus
  // and returns the focus to the button.
  for (const [key, focused] of [
    ["{Enter}", "Copy"],
    ["{ArrowDown}", "Delete web"],
    ["{Tab}", "Delete web"],
    ["{ArrowDown}", "Copy"],
    ["{ArrowRight}", "Name"],
    ["{ArrowLeft}", "Copy"],
    ["{ArrowRight}", "Name"],
    ["{Tab}", "Name"],
    ["{Escape}", "Pod"],
  ] as const) {
    await userEvent.keyboard(key);
    await expect.poll(getFocusedText).toBe(focused);
  }

  expect(getRows()).toEqual([]);
});

it("closes all menus as a row acts, also that of a row's menu", async () => {
  await renderMenus();
  await userEvent.click(page.getByText("Pod"));
  await userEvent.hover(page.getByText("Copy"));
  await userEvent.click(page.getByText("Name"));

  // Exactly one call: opening the submenu through Copy must not count as an action.
  expect(acted.mock.calls).toEqual([["Name"]]);
  await expect.poll(getRows).toEqual([]);
});

it("shows rows that come later, and closes when none do", async () => {
  await renderMenus();
  const trigger = page.getByText("Slow");

  slow.mockResolvedValue(["Shell"]);
  await userEvent.click(trigger);
  await expect.poll(getRows).toEqual(["Shell"]);
  // Closes the menu again, so that the first click in the loop opens it anew and asks for new
  // rows.
  await userEvent.click(trigger);

  // An empty answer and a failed one must end alike, with the button no longer expanded.
  for (const answer of [async () => [], () => Promise.reject(new Error("Forbidden"))]) {
    slow.mockImplementation(answer);
    await userEvent.click(trigger);
    await expect.element(trigger).toHaveAttribute("aria-expanded", "false");
  }
});

it("keeps its rows in their places while a feature joins that adds one, and shows that the next time", async () => {
  const { di } = await renderMenus();
  const pod = page.getByText("Pod");
  await userEvent.click(pod);
  await expect.poll(getRows).toEqual(["Copy", "Delete web"]);

  runInAction(() =>
    di.register(
      getDropDownMenuItemInjectableBunch({
        id: "ask",
        kind: podMenuKind,
        orderNumber: 25,
        Component: () => getAction("Ask"),
      }),
    ),
  );
  // Waits a frame, so that a row added by a new render would have had time to appear.
  await new Promise(requestAnimationFrame);
  expect(getRows()).toEqual(["Copy", "Delete web"]);

  await userEvent.click(page.getByText("Delete web"));
  await userEvent.click(pod);
  // Opened anew, the menu places Ask by its number: 25 falls between Copy at 20 and Delete web at
  // 30.
  await expect.poll(getRows).toEqual(["Copy", "Ask", "Delete web"]);
});

it("shows the rows of a feature that joins while the menu still waits for its first", async () => {
  const { di } = await renderMenus();
  const { promise, resolve } = Promise.withResolvers<readonly string[]>();
  // The promise stays pending, so the menu is open without rows while the other contribution is
  // registered.
  slow.mockReturnValue(promise);
  await userEvent.click(page.getByText("Slow"));

  runInAction(() =>
    di.register(
      getDropDownMenuItemInjectableBunch({
        id: "late",
        kind: slowMenuKind,
        Component: () => getAction("Add project"),
      }),
    ),
  );
  // The first contribution turns out empty, but the late row keeps the menu from closing.
  resolve([]);
  await expect.poll(getRows).toEqual(["Add project"]);
});

it("is closed by others who know its kind", async () => {
  const { di } = await renderMenus();
  const close = di.inject(closeDropDownMenuInjectionToken);

  await userEvent.click(page.getByText("Pod"));
  await expect.poll(getRows).toEqual(["Copy", "Delete web"]);

  runInAction(() => close(slowMenuKind));
  // Closing another kind must leave both rows standing.
  expect(getRows()).toHaveLength(2);

  runInAction(() => close(podMenuKind));
  await expect.poll(getRows).toEqual([]);
});

it("takes no key of who types on when a tool has opened it", async () => {
  await renderMenus();
  watchWhoAsks();
  document.body.toggleAttribute("data-tool-pressing", true);
  await userEvent.click(page.getByText("Pod"));
  document.body.toggleAttribute("data-tool-pressing", false);
  await expect.poll(getFocusedText).toBe("Copy");

  // Had the menu taken these keys, the arrow would have moved from Copy to Delete web and Enter
  // would have run it. Escape, pressed afterwards, must still close the menu.
  await userEvent.keyboard("{ArrowDown}{Enter} ");
  expect(getRows()).toEqual(["Copy", "Delete web"]);
  expect(acted).not.toHaveBeenCalled();

  await userEvent.keyboard("{Escape}");
  await expect.poll(getRows).toEqual([]);
});

it("stays where it opened when its opener gets another place, unless the user scrolls", async () => {
  await renderMenus();
  const opener = page.getByText("Pod").element() as HTMLElement;
  const getTop = () => page.getByRole("menu").element().getBoundingClientRect().top;
  await userEvent.click(page.getByText("Pod"));
  await expect.poll(getRows).toEqual(["Copy", "Delete web"]);
  expect(opener.ariaExpanded).toBe("true");
  const top = getTop();

  opener.style.marginTop = "36px";
  // A scroll event with no wheel before it does not count as the user's, so the menu keeps its
  // place although the button moved 36 pixels.
  document.dispatchEvent(new Event("scroll"));
  expect(getTop()).toBe(top);

  // The wheel event marks the next scroll as the user's, and the menu then follows its button by
  // the same 36 pixels.
  document.dispatchEvent(new WheelEvent("wheel"));
  document.dispatchEvent(new Event("scroll"));
  expect(getTop()).toBe(top + 36);
});
