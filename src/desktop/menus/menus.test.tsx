/*
 * Tests menus from the template that main is given to the command that runs, with a connected page
 * drawing them in the same document. Pop-up menus are driven by keys and pointer, and their
 * promise settles once they have closed; the application's menu is never opened here, only its
 * accelerators are pressed. Clicks and roles are both noted in `done`, which is emptied before
 * each test.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MenuTemplate } from "../contracts.ts";
import { connectPage } from "../dialogs/connected-page.fixture.tsx";
import { createApplicationMenu } from "../main/menus/application-menu.ts";
import { popUpMenu } from "../main/menus/pop-up-menu.ts";
import { drawMessageBox } from "../page/dialogs/message-box.ts";

describe("menus", () => {
  let main: ReturnType<typeof connectPage>;
  let field: HTMLInputElement;
  const done: string[] = [];

  beforeEach(() => {
    main = connectPage((role) => void done.push(role));
    field = document.body.appendChild(document.createElement("input"));
    field.value = "some text";
    field.focus();
    done.length = 0;
  });

  afterEach(() => {
    field.remove();
    main.disconnect();
  });

  const target = () => ({ page: main.peer, runRole: (role: string) => void done.push(role) });
  const item = (name: string) => page.getByRole("menuitem", { name, exact: false });
  const command = (label: string) => ({ label, click: () => void done.push(label) });

  // The disabled command and the separator stand between "Open" and "View" to show that the arrow
  // keys pass over them.
  const template: MenuTemplate = [
    { ...command("Open"), accelerator: "CmdOrCtrl+O" },
    { ...command("Delete"), enabled: false },
    { type: "separator" },
    { label: "View", submenu: [{ role: "zoomIn" }, { role: "togglefullscreen" }] },
    { role: "close" },
  ];

  // Three times down goes to "Open", "View" and "close". Twice up goes to "close" and "View", from
  // where the right arrow enters the submenu at its first entry. A letter goes to the entry that
  // begins with it. Escape in the submenu closes the whole menu, else `closed` would stay pending.
  it.each([
    ["{ArrowDown}{Enter}", "Open"],
    ["{ArrowDown}{ArrowDown}{ArrowDown}{Enter}", "close"],
    ["{ArrowUp}{ArrowUp}{ArrowRight}{ArrowDown}{Enter}", "togglefullscreen"],
    ["v{Enter}t{Enter}", "togglefullscreen"],
    ["{End}{Home}{Enter}", "Open"],
    ["{ArrowDown}{ArrowDown}{ArrowRight}{ArrowLeft}{ArrowDown} ", "close"],
    ["{ArrowUp}{ArrowUp}{ArrowRight}{Escape}", undefined],
  ])("runs with %s what it should: %s", async (keys, expected) => {
    const closed = popUpMenu(target(), template);
    // The menu is drawn only after a message to the page; keys pressed before that would go to the
    // field.
    await expect.element(item("Open")).toBeVisible();
    await userEvent.keyboard(keys);
    await closed;

    expect(done).toEqual(expected ? [expected] : []);
    // The field had the focus before the menu opened, and must have it back.
    expect(document.activeElement).toBe(field);
  });

  it("opens submenus under the pointer, within the window, and leaves the selection alone", async () => {
    field.select();
    // Five pixels from the corner there is no room for the menu, so it must move to be wholly
    // visible, as the ratio of 1 demands.
    const closed = popUpMenu(target(), template, { x: innerWidth - 5, y: innerHeight - 5 });
    await item("View").hover();
    await expect.element(item("Zoom In")).toBeInViewport({ ratio: 1 });
    await expect.element(item("Open")).toBeInViewport({ ratio: 1 });
    await item("Zoom In").click();
    await closed;

    expect(done).toEqual(["zoomIn"]);
    // "some text" has 9 characters, so the selection still reaches its end.
    expect(field.selectionEnd).toBe(9);
  });

  it.each([
    [
      "a click beside it",
      () => userEvent.click(document.documentElement, { position: { x: 300, y: 300 } }),
    ],
    ["a message box", () => void drawMessageBox({ message: "Lost" }, AbortSignal.timeout(500))],
    ["the window losing the focus", () => window.dispatchEvent(new Event("blur"))],
    ["the end of the connection", () => main.peer.end()],
  ])("closes with %s", async (_, act) => {
    const closed = popUpMenu(target(), template, { x: 0, y: 0 });
    await expect.element(item("Open")).toBeVisible();
    await act();

    // Closing without a choice is no failure: the promise resolves with nothing, even when the
    // connection has ended.
    await expect(closed).resolves.toBeUndefined();
  });

  describe("of the application", () => {
    const press = async (keys: string) => {
      await userEvent.keyboard(keys);
      // What the page tells main crosses in a few turns.
      await new Promise((resolve) => setTimeout(resolve, 20));
    };

    it("follows accelerators as the menu changes", async () => {
      const window = target();
      const menu = createApplicationMenu(main.services, () => [window]);
      menu.set(template);
      await press("{Control>}o{/Control}");
      expect(done).toEqual(["Open"]);

      menu.set([{ label: "File", submenu: [{ role: "close", accelerator: "Ctrl+Shift+O" }] }]);
      // Presses Ctrl+O first, which must no longer run "Open", and then Ctrl+Shift+O, whose
      // command lies in a submenu.
      await press("{Control>}o{Shift>}o{/Shift}{/Control}");
      expect(done).toEqual(["Open", "close"]);

      menu.set([]);
      await press("{Control>}{Shift>}o{/Shift}{/Control}");
      expect(done).toEqual(["Open", "close"]);
    });
  });
});
