/*
 * Tries out windows of a running desktop, as code, pages and the user's own tools see them. All
 * tests share one desktop and its screen, so each closes what it opened: some count the windows or
 * look at the whole screen. Actions come from the window's methods, from scripts in its page, or
 * from xdotool where the window manager or keyboard must take part. As the window manager answers
 * in its own time, most results are polled for, while events are listened for before what causes
 * them.
 */
import { execFile } from "node:child_process";
import { setTimeout } from "node:timers/promises";
import { promisify } from "node:util";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import type { DesktopWindow, WindowEvents } from "#desktop/main/windows/desktop-window.ts";
import { runInPage, startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

/**
 * Resolves with what the event carries. It must be called before the step that causes the event,
 * as one that has passed is not told again.
 */
const once = <Name extends keyof WindowEvents>(window: DesktopWindow, name: Name) =>
  new Promise<WindowEvents[Name]>((resolve) => window.on(name, resolve));

const someBounds = { x: 100, y: 100, width: 800, height: 600 };

describe("windows", () => {
  let desktop: TestDesktop;

  beforeAll(async () => {
    desktop = await startTestDesktop();
  });

  afterAll(() => desktop.stop());

  it("keep their place through every state, and tell each change", async () => {
    const bounds = { x: 150, y: 120, width: 900, height: 650 };
    const window = await desktop.windows.open({ address: "/", bounds, state: "maximized" });
    // A set, as a state may be told more than once and in between others. Only that each was told
    // counts.
    const states = new Set<string>();
    window.on("layout", ({ state }) => states.add(state));
    await window.loaded;

    await window.show();
    // While maximised, the window must still know the bounds it was opened with, or it couldn't
    // return to them at the end.
    await expect
      .poll(() => window.layout())
      .toMatchObject({ state: "maximized", normalBounds: bounds });
    await window.setState("fullscreen");
    await window.setState("minimized");
    await window.setState("normal");

    // Window managers may still move it there, with an animation.
    await expect.poll(() => window.layout()).toMatchObject({ state: "normal", bounds });
    expect(states).toEqual(new Set(["maximized", "fullscreen", "minimized", "normal"]));
    await window.close();
  });

  it("load addresses as they are written", async () => {
    const window = await desktop.openPage(`/?name=Größe 1 "a"#top`);
    // Only the part behind # differs from the address before, so the browser moves within the page
    // and loads nothing. The call must resolve all the same.
    await window.load(`/?name=Größe 1 "a"#end`);

    expect(
      await runInPage(
        window,
        "return new URLSearchParams(location.search).get('name') + location.hash",
      ),
    ).toBe(`Größe 1 "a"#end`);
    await window.close();
  });

  it("have their name before their page can say one", async () => {
    const window = await desktop.windows.open({ address: "/", title: "Pods", bounds: someBounds });
    // Read right after opening, without waiting for the page to load.
    expect(window.layout().title).toBe("Pods");
    await window.close();
  });

  it("are not seen before they are shown", async () => {
    const window = await desktop.windows.open({ address: "/", bounds: someBounds });
    await window.loaded;

    // ImageMagick takes a picture of the whole screen and prints its mean brightness, from 0 for
    // black to 1 for white. On a screen of 1600 by 1200, a white window of 800 by 600 would give
    // 0.25. This needs an empty, black screen, so no window of an earlier test may be left.
    const image = ["-window", "root", "-format", "%[fx:mean]", "info:"];
    const { stdout: brightness } = await promisify(execFile)("import", image);
    expect(Number(brightness)).toBeLessThan(0.001);
    await window.close();
  });

  it("say when a page cannot be loaded", async () => {
    const window = await desktop.openPage();

    // The error must name the address that failed.
    await expect(window.load("/missing.html")).rejects.toThrow("/missing.html");
    await window.close();
  });

  it("never get smaller than allowed", async () => {
    const window = await desktop.windows.open({
      address: "/",
      bounds: someBounds,
      minimumSize: { width: 700, height: 500 },
    });
    await window.loaded;
    await window.show();

    // Width and height are limited each by itself: 300 becomes the minimum of 700, while 550 is
    // above 500 and stays.
    await window.setBounds({ width: 300, height: 550 });

    await expect.poll(() => window.layout().bounds).toMatchObject({ width: 700, height: 550 });
    await window.close();
  });

  it("tell which one has the focus, and that they were closed", async () => {
    const first = await desktop.openPage();
    const second = await desktop.openPage();
    // The window opened last has the focus. This is awaited first, as it could otherwise arrive
    // after the call below and take the focus back.
    await expect.poll(() => second.layout().isFocused).toBe(true);

    await first.focus();

    await expect.poll(() => first.layout().isFocused).toBe(true);
    await expect.poll(() => second.layout().isFocused).toBe(false);

    const closed = once(second, "close");
    await second.close();
    await closed;
    // Counts the windows of the whole desktop, so it also fails when an earlier test left one
    // open.
    expect(desktop.windows.all()).toHaveLength(1);
    // A closed window must refuse the script, not leave its caller waiting.
    await expect(runInPage(second, "")).rejects.toThrow();
    await first.close();
  });

  it("return to new bounds where they were placed while maximised", async () => {
    const window = await desktop.openPage();
    const bounds = { x: 300, y: 200, width: 700, height: 500 };
    await window.setState("maximized");
    // Kept to compare with, as the size of a maximised window depends on the screen.
    const { bounds: maximised } = window.layout();

    window.setNormalBounds(bounds);
    // Nothing should move here, and a poll would pass before a wrong move had time to show. So the
    // test waits and looks once.
    await setTimeout(300);
    expect(window.layout()).toMatchObject({ bounds: maximised, normalBounds: bounds });

    await window.setState("normal");
    await expect
      .poll(() => window.layout())
      .toMatchObject({ bounds, normalBounds: bounds, state: "normal" });
    await window.close();
  });

  it("are maximised again after they were minimised, and can be placed from there", async () => {
    const window = await desktop.openPage();
    await window.setState("maximized");
    await window.runRole("minimize");
    // Focus brings the window back as it was before it was minimised, which is maximised and not
    // normal.
    await window.focus();
    await expect.poll(() => window.layout().state).toBe("maximized");

    // As by the button that the window manager draws.
    await promisify(execFile)("xdotool", ["getactivewindow", "windowminimize"]);
    await expect.poll(() => window.layout().state).toBe("minimized");
    // Only x is given. The rest comes from the normal bounds, not from those of the maximised
    // window: 100, 800 and 600 stay, and x becomes 200.
    await window.setBounds({ x: 200 });
    await expect
      .poll(() => window.layout())
      .toMatchObject({ state: "normal", bounds: { x: 200, y: 100, width: 800, height: 600 } });
    await window.close();
  });

  it("have the keyboard again once the user brings them back from the task bar", async () => {
    const window = await desktop.openPage();
    const press = (...actions: readonly string[]) => promisify(execFile)("xdotool", actions);
    // The page writes each key into its title, which can be read from outside with the window's
    // layout.
    await runInPage(window, "onkeydown = ({ key }) => { document.title = key; };");
    // The number of the window is asked for while it is active, as a minimised one can't be found
    // this way.
    const { stdout } = await press("getactivewindow");
    await press("windowminimize", stdout.trim());
    await expect.poll(() => window.layout().state).toBe("minimized");
    await press("windowactivate", "--sync", stdout.trim());

    // Presses the key anew on each try. The window can be active a moment before its page gets the
    // keyboard, and a single early key would be lost.
    const pressAndRead = async () => {
      await press("key", "x");

      return window.layout().title;
    };
    await expect.poll(pressAndRead).toBe("x");
    await window.close();
  });

  it("let their pages finish before they are closed", async () => {
    const window = await desktop.openPage();
    const finished: unknown[] = [];
    desktop.services.onMessage("finished", (message) => finished.push(message));
    // The page needs 200 ms before it sends its message, so a window that closed without waiting
    // would lose it.
    await runInPage(
      window,
      `services.onRequest("finish", async () => {
         await new Promise((resolve) => setTimeout(resolve, 200));
         main.send("finished", "at last");
       });`,
    );

    await window.runRole("close");

    // Looked at once and without a poll: the message must have arrived by the time the close
    // resolves.
    expect(finished).toEqual(["at last"]);
  });

  it("tell whether the system is dark", async () => {
    const window = await desktop.openPage();
    const page = await desktop.firstPage();

    // Sets the colour scheme for this page alone, and the system's own setting stays. The desktop
    // learns of it a little later.
    await page.emulateMedia({ colorScheme: "dark" });
    await expect.poll(() => desktop.surroundings.isDark()).toBe(true);
    await window.close();
  });

  it("share the clipboard with the rest of the system", async () => {
    const window = await desktop.openPage();

    // The browser gives the clipboard only to a page that has the focus, so the window must be in
    // front.
    await runInPage(window, `await navigator.clipboard.writeText("kubectl get pods")`);

    expect(await runInPage(window, "return navigator.clipboard.readText()")).toBe(
      "kubectl get pods",
    );
    await window.close();
  });

  it("know where the user points", async () => {
    const window = await desktop.openPage();
    await promisify(execFile)("xdotool", ["mousemove", "--sync", "432", "321"]);

    await expect.poll(() => desktop.windows.pointer()).toEqual({ x: 432, y: 321 });
    await window.close();
  });

  it("zoom as the browser does", async () => {
    const window = await desktop.openPage();

    // The ratio is the zoom times the scale of the screen, so 1 stands for no zoom on a screen
    // without scaling.
    const getZoomFactor = () => runInPage(window, "return devicePixelRatio");

    await window.runRole("zoomIn");
    await expect.poll(getZoomFactor).toBeGreaterThan(1);
    await window.runRole("resetZoom");
    await expect.poll(getZoomFactor).toBe(1);
    await window.close();
  });

  it("edit text as the keys do", async () => {
    const window = await desktop.openPage();
    await runInPage(
      window,
      `const field = document.body.appendChild(document.createElement("input"));
       field.value = "pod";
       field.focus();`,
    );

    // Cutting leaves the field empty with "pod" in the clipboard, and two pastes make "podpod".
    // Without the cut, the pastes would bring what an earlier test had copied.
    for (const role of ["selectAll", "cut", "paste", "paste"] as const) {
      await window.runRole(role);
    }

    await expect
      .poll(() => runInPage(window, `return document.querySelector("input").value`))
      .toBe("podpod");
    await window.close();
  });

  it("show their developer tools large enough to work with", async () => {
    const window = await desktop.openPage();
    await window.runRole("toggleDevTools");

    const readWidth = async () => {
      // Finds the tools by the start of their window's title and prints lines such as WIDTH=1000.
      const search = ["search", "--name", "^DevTools", "getwindowgeometry", "--shell"];
      const { stdout } = await promisify(execFile)("xdotool", search);

      return Number(/WIDTH=(\d+)/.exec(stdout)?.[1]);
    };

    // The search fails while there is no such window yet, which counts as a width of 0 and is
    // tried again.
    await expect.poll(() => readWidth().catch(() => 0)).toBeGreaterThan(900);
    await window.close();
  });

  it("come back with a new page after their process ended, even from an endless loop", async () => {
    const window = await desktop.openPage();
    const notAnswering = once(window, "notAnswering");
    // This script never ends by itself, so its promise settles only when the process is gone.
    const pending = runInPage(window, "for (;;);");
    // The rejection comes before the test looks at it further down. Without a handler until then,
    // it would count as unhandled and fail the run.
    pending.catch(() => {});

    await notAnswering;
    const gone = once(window, "processGone");
    await window.endProcess();
    await gone;
    await expect(pending).rejects.toThrow("The connection ended");

    // A reloaded page can run scripts only once it is connected, which can be after the reload
    // itself resolves.
    const connected = once(window, "pageConnected");
    await window.reload();
    await connected;
    await expect(runInPage(window, "return 1 + 1")).resolves.toBe(2);
    await window.close();
  });

  it("open with another page when the first ends at once", async () => {
    let pages = 0;
    const release = desktop.windows.on("opened", (window) => {
      pages += 1;

      // Ends the first page only, so the second can stay and the window opens.
      if (pages === 1) {
        void window.endProcess();
      }
    });
    const countPages = async () => {
      // Each try starts from zero, or the pages of the last one would be counted too. Two are
      // expected: the one that was ended and the one in its place.
      pages = 0;
      const window = await desktop.windows.open({ address: "/", bounds: someBounds });
      await window.close();

      return pages;
    };

    // At times the browser already has the page in another process.
    await expect.poll(countPages).toBe(2);
    release();
  });

  it("don't open when their page ends at once, however often", async () => {
    const release = desktop.windows.on("opened", (window) => void window.endProcess());
    const open = async () => {
      const window = await desktop.windows.open({ address: "/", bounds: someBounds });
      // At times the browser already has the page in another process.
      await window.close();
    };

    // An error becomes text to compare. When the window opens after all, the result is undefined,
    // which doesn't match and leads to another try.
    await expect.poll(() => open().catch(String)).toContain("The page ended");
    // Without this, the windows of later tests would lose their pages too.
    release();

    expect(desktop.windows.all()).toHaveLength(0);
  });

  it("tell their opener when they are closed at once", async () => {
    // Closes the window while its opener still waits for it, so open has to reject and not hang.
    const release = desktop.windows.on("opened", (window) => void window.close());

    await expect(desktop.windows.open({ address: "/", bounds: someBounds })).rejects.toThrow(
      "was closed",
    );
    release();
  });

  it("hand every link over and stay where they are", async () => {
    const window = await desktop.openPage();
    const address = await runInPage(window, "return location.href");
    const told: string[] = [];

    // A plain link, one for a new window, and a script that opens a link and then leads its own
    // page to a file. The file must neither be shown nor handed over.
    for (const follow of [
      "link.click()",
      "link.target = '_blank'; link.click()",
      "open(link.href); location.href = 'file:///etc/passwd'",
    ]) {
      // Each link has its own number, from 0 to 2, so the list shows which one was handed over and
      // whether one came twice.
      const link = `https://example.com/${told.length}`;
      told.push(link);
      await runInPage(
        window,
        `const link = document.body.appendChild(document.createElement("a"));
         link.href = "${link}";
         ${follow}`,
      );
      await expect.poll(() => desktop.links).toEqual(told);
    }

    // Nothing more comes of them.
    await setTimeout(500);
    expect(desktop.links).toEqual(told);
    expect(await runInPage(window, "return location.href")).toBe(address);
    expect(desktop.windows.all()).toHaveLength(1);
    await window.close();
  });
});
