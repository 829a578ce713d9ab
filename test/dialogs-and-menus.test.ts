/*
 * Opens native dialogs and menus from real windows and works them by keyboard and mouse, since
 * they are no part of a page that a test could query. One desktop serves all tests, each of which
 * opens a window in it. The order matters: the last test quits the application, so nothing that
 * needs the desktop can follow it.
 */
import { resolve } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  openPathPickingDialogInjectionToken,
  showFileSaveDialogInjectionToken,
} from "#core/desktop-operations/contracts.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import type { OpenDialogAnswer } from "#desktop/contracts.ts";
import { showOpenDialog } from "#desktop/main/dialogs/file-dialogs.ts";
import { substitute } from "#testing/overrides.ts";
import { startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

describe("dialogs and menus in real windows", () => {
  let desktop: TestDesktop;

  beforeAll(async () => {
    desktop = await startTestDesktop();
  });

  afterAll(() => desktop.stop());

  it("give the path of a file that the user finds", async () => {
    const window = await desktop.openPage();
    const page = await desktop.firstPage();
    let answer: OpenDialogAnswer | undefined;
    // What the user has not asked for takes no keys.
    await page.mouse.click(1, 1);
    // Not awaited, because the dialog settles only after the keys below. The answer is kept in a
    // variable for the poll to look at.
    void showOpenDialog(window.page, { defaultPath: resolve("programs/ostrel-cli") }).then(
      (given) => {
        answer = given;
      },
    );

    // Gives undefined as long as the dialog is open. That does not equal the expected answer, so
    // the poll types again.
    const pickByKeyboard = async () => {
      await page.keyboard.type("web");
      await page.keyboard.press("Enter");

      return answer;
    };

    // The first keys may come before the folder was read. The others alone fit no file in it.
    await expect
      .poll(pickByKeyboard)
      .toEqual({ canceled: false, paths: [resolve("programs/ostrel-cli/web-socket.ts")] });
    // Leaves no window of this test beside the one that the next test opens.
    await window.close();
  });

  it("answer whoever asks for a path", async () => {
    const window = await desktop.openPage();
    const page = await desktop.firstPage();
    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(di, electronMainFeature);
    // The feature's dialogs would otherwise ask for a desktop of their own. Now they open in the
    // one that this test sends its keys to.
    substitute(di, desktopInjectionToken, desktop);
    const defaultPath = resolve("package.json");
    await page.mouse.click(1, 1);

    // Nothing tells when a dialog begins to take keys, so Enter is pressed every 100 ms until it
    // has answered. `finally` ends the pressing also when the dialog fails, or the keys would go
    // on into the next one.
    const acceptByKeyboard = async <Answer>(dialog: Promise<Answer>) => {
      const pressing = setInterval(() => void page.keyboard.press("Enter"), 100);

      return dialog.finally(() => clearInterval(pressing));
    };

    expect(
      await acceptByKeyboard(di.inject(openPathPickingDialogInjectionToken)({ defaultPath })),
    ).toEqual({ canceled: false, paths: [defaultPath] });
    // Accepting without typing gives back the proposed path. Only these two fields are compared,
    // as the answer may hold more.
    expect(
      await acceptByKeyboard(
        di.inject(showFileSaveDialogInjectionToken)({ defaultPath: `${defaultPath}.new` }),
      ),
    ).toMatchObject({ canceled: false, filePath: `${defaultPath}.new` });
    await window.close();
  });

  it("cut and paste what the user clicks with the right button", async () => {
    const window = await desktop.openPage();
    const page = await desktop.firstPage();
    await page.evaluate(() => {
      document.body.innerHTML = `<input value="moved"><textarea></textarea>`;
    });

    // Opens the context menu and moves down by `presses` entries before Enter. With 1, the keys
    // are ArrowDown and Enter.
    const pick = async (selector: string, presses: number) => {
      await page.locator(selector).click({ button: "right" });

      // The menu is not in the page, so there is no element to wait for. The pause gives it time
      // to open and to follow each key.
      for (const key of [...Array<string>(presses).fill("ArrowDown"), "Enter"]) {
        await page.waitForTimeout(100);
        await page.keyboard.press(key);
      }
    };

    await page.locator("input").selectText();
    await pick("input", 1);
    await expect.poll(() => page.locator("input").inputValue()).toBe("");
    // The same single step that cut in the input pastes here: nothing is selected in the empty
    // textarea, so the first entry to be reached is another.
    await pick("textarea", 1);
    await expect.poll(() => page.locator("textarea").inputValue()).toBe("moved");
    await window.close();
  });

  it("follow the menu's keys in every window, up to the end of the application", async () => {
    const pressed: string[] = [];
    desktop.menu.set([
      { label: "Search", accelerator: "CmdOrCtrl+K", click: () => void pressed.push("search") },
      { role: "quit", accelerator: "CmdOrCtrl+Q" },
    ]);
    await desktop.openPage();
    const page = await desktop.firstPage();

    // `CmdOrCtrl` means Control everywhere but on macOS.
    await page.keyboard.press("Control+k");
    await expect.poll(() => pressed).toEqual(["search"]);

    // The page may vanish before the key press is confirmed, which rejects it. Whether the key
    // worked is shown by the next line, which waits until the application has ended.
    await page.keyboard.press("Control+q").catch(() => {});
    await desktop.ended;
  });
});
