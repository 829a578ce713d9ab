/*
 * Runs the real main process inside the test, with windows on a display of their own and a page
 * made for tests, and checks how small windows beside the main one behave. The display and the
 * folder with the built pages are set up once and shared by the tests. `start` makes a new
 * container for each run, and `act` runs code in a window found by its title. What a run stores
 * stays in the folder, so the notes have a different ID in each test.
 */
import { execFile } from "node:child_process";
import { copyFile, mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { build } from "esbuild";
import { runInAction } from "mobx";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { colorThemeInjectable } from "#settings/user-preferences/contracts.ts";
import { applicationMenuItemInjectionToken } from "#shell/application-menu/contracts.ts";
import { mainFeatures } from "#start/main/features.ts";
import { forPages } from "../tools/for-pages.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay, type TestDisplay } from "./display.ts";
import { runMain } from "./run-main.ts";
import { runInPage } from "./start-test-desktop.ts";

describe("sub-windows", () => {
  let display: TestDisplay;
  let folder: string;

  beforeAll(async () => {
    display = await startDisplay();
    folder = await mkdtemp(join(tmpdir(), "ostrel-sub-windows-"));
    // Main reads the environment of this very process, so display and home have to be in place
    // before the first `start`.
    Object.assign(process.env, display.environment, { HOME: folder });
    process.argv.push("--remote-debugging-port=0");
    const output = join(folder, "static/build");
    await mkdir(output, { recursive: true });
    // Lays out under the folder what a build would leave there, since `runMain` is given this
    // folder as its root.
    await Promise.all([
      copyFile("static/index.html", join(folder, "static/index.html")),
      copyFile("static/sub-window.html", join(output, "sub-window.html")),
      build({
        entryPoints: {
          ostrel: "test/pages/application/window.ts",
          "begin-page": "src/start/page/begin-page.ts",
        },
        outdir: output,
        ...forPages,
        define: { windowChunks: "[]" },
      }),
    ]);
  });

  afterAll(async () => {
    await display.stop();
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  });

  const start = async () => {
    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(di, ...mainFeatures);

    const { desktop, end } = await runMain(di, folder);
    const { windows } = desktop;
    // The cast hides that there may be no such window, so callers wait for it first or use `?.`.
    const getWindow = (title: string) =>
      windows.all().find((window) => window.layout().title === title) as DesktopWindow;

    /** Acts in a window by its title, once that has loaded. */
    const act = async (title: string, body: string) => {
      // A page that is still loading rejects, which counts as false and is tried again. The body
      // itself runs only once, so it may have side effects.
      await expect
        .poll(() => runInPage(getWindow(title), "return true").catch(() => false))
        .toBe(true);

      return runInPage(getWindow(title), body);
    };

    return { di, windows, end, getWindow, act };
  };

  it("keep their name and place when they are opened again after a restart", async () => {
    const first = await start();
    await first.act("Ostrel", "await notes.open('a', 'milk'); await notes.rename('a', 'Mine')");
    // The new name reaches main a little later than the page, and until then no window is found by
    // it.
    await expect.poll(() => first.getWindow("Mine")).toBeDefined();
    const bounds = { x: 150, y: 120, width: 420, height: 260 };
    await first.getWindow("Mine").setBounds(bounds);
    // The second run uses the same folder, so the first has to be over, with its layout stored,
    // before that begins.
    await first.end();

    const second = await start();
    // Asks for the note by its ID alone. The title "Mine" and the bounds can come only from what
    // the first run kept.
    await second.act("Ostrel", "await notes.open('a', 'milk')");

    await expect.poll(() => second.getWindow("Mine")?.layout().bounds).toEqual(bounds);
  });

  it("speak with each other and with main", async () => {
    const { di, windows, getWindow, act } = await start();
    const heard: string[] = [];
    di.register(
      getMessageChannelListenerInjectable({
        id: "test",
        channel: getMessageChannel<string>("news"),
        getHandler: () => (news) => heard.push(news),
      }),
    );

    await act(
      "Ostrel",
      "await Promise.all([notes.open('b', 'tea'), notes.open('b', 'tea'), notes.open('c', 'jam')])",
    );
    // The main window and two notes: asking for "b" twice at the same time must not open it twice.
    expect(windows.all()).toHaveLength(3);

    // What is still loading hears nothing yet.
    await act("Note: jam", "return true");
    // Two messages in a row show that order is kept, too. The loop below expects them in the
    // sending window as well.
    await act("Note: tea", "notes.send('rain'); notes.send('sun')");
    await expect.poll(() => heard).toEqual(["rain", "sun"]);

    for (const title of ["Ostrel", "Note: tea", "Note: jam"]) {
      await expect.poll(() => act(title, "return notes.heard")).toEqual(["rain", "sun"]);
    }

    expect(await act("Ostrel", "return notes.ask('b', 'hello')")).toBe("hi");
    // Not awaited, because "when?" gets no reply as long as the window lives. The question after
    // it shows that an open one does not hold up others.
    const answer = act("Ostrel", "return notes.ask('b', 'when?')");
    await act("Ostrel", "await notes.ask('b', 'hello')");
    // Ends the window with the question still open, which must then fail with the ID and kind of
    // the window instead of waiting for ever.
    await getWindow("Note: tea").endProcess();
    await expect(answer).rejects.toThrow(
      'sub-window "b" of kind "notes:note" closed before answering',
    );
    expect(await act("Ostrel", "return notes.ask('b', 'hello')")).toBe("hi");
  });

  it("change with the system between dark and light, as all windows do", async () => {
    const { di, act } = await start();
    runInAction(() => di.inject(colorThemeInjectable).set({ matchSystemTheme: true }));
    await act("Ostrel", "await notes.open('e', 'figs')");
    // Waits until the note has loaded, so that its page is among those fetched next.
    await act("Note: figs", "return true");
    const pages = (await connectAsUser(join(folder, "user-data"))).context().pages();
    expect(pages).toHaveLength(2);

    // Going there and back shows a change in both directions, whichever theme the windows began
    // with. The last one must be dark, as the cookie is checked for it below.
    for (const colorScheme of ["dark", "light", "dark"] as const) {
      await Promise.all(pages.map((page) => page.emulateMedia({ colorScheme })));

      // Main and note are both asked, since a note that missed the change would keep the former
      // scheme.
      for (const title of ["Ostrel", "Note: figs"]) {
        await expect
          .poll(() => act(title, "return document.documentElement.style.colorScheme"))
          .toBe(colorScheme);
      }
    }

    // What pages begin in is the same for all of them.
    expect(await act("Note: figs", "return document.cookie")).toMatch(/^last-theme=dark[^;]+$/);
  });

  it("follow the shortcuts of the application menu, also those that come late", async () => {
    const { di, windows, getWindow, act } = await start();
    await act("Ostrel", "await notes.open('d', 'ham')");
    let presses = 0;
    const addMenuItem = (id: string, parentId: string, keyboardShortcut: string) =>
      getInjectable({
        id,
        injectionToken: applicationMenuItemInjectionToken,
        instantiate: () => ({
          kind: "clickable-menu-item" as const,
          id,
          parentId,
          label: id,
          keyboardShortcut,
          onClick: () => {
            presses += 1;
          },
        }),
      });
    // Registered after the windows are open, which is what makes these items late.
    registerFeature(
      di,
      getFeature({
        id: "late",
        // "Lost" names a parent that does not exist and shares its keys with an item the menu
        // already has, so it must not take them over.
        register: (late) =>
          late.register(
            addMenuItem("Count", "help", "CmdOrCtrl+Shift+Y"),
            addMenuItem("Lost", "nowhere", "CmdOrCtrl+Shift+W"),
          ),
      }),
    );
    // Sends real key presses to whichever window of the display has the focus, so the focus has to
    // be awaited first.
    const press = (keys: string) =>
      promisify(execFile)("xdotool", ["key", keys], { env: display.environment });

    for (const title of ["Ostrel", "Note: ham"]) {
      await expect.poll(() => getWindow(title)).toBeDefined();
      await getWindow(title).focus();
      await expect.poll(() => getWindow(title).layout().isFocused).toBe(true);
      // Forgets the presses made in the window before, which would otherwise pass for this one's.
      presses = 0;
      // Presses again until one is counted, as the shortcut may not be in force yet. Several can
      // arrive, so any number above 0 will do.
      await expect.poll(() => press("ctrl+shift+y").then(() => presses)).toBeGreaterThan(0);
    }

    // The menu has its own item for this, which closes the window.
    await press("ctrl+shift+w");
    // The note was focused last, so it is the one that closes, and the main window stays.
    await expect.poll(() => windows.all()).toHaveLength(1);
  });
});
