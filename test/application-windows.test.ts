/*
 * Runs the window features of main in a container of the test's own, on a test display with small
 * pages, and checks windows from their first opening to crashes and hangs. The helper for starting
 * registers the features, moves the user data into the test's folder, and returns once the window
 * is visible and its page answers. Display and folder are shared by all tests here, so a layout
 * that one start saves is there for the next.
 */
import { execFile } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { promisify } from "node:util";
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { applicationFeatureForElectronMain } from "#core/processes/main/feature.ts";
import {
  applicationWindowInjectionToken,
  createOstrelWindowInjectable,
} from "#shell/windows/main/contracts.ts";
import { electronWindowMainFeature, windowRecoveryFeature } from "#shell/windows/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { buildTestPages } from "./build-test-pages.ts";
import { startDisplay, type TestDisplay } from "./display.ts";
import { runMain } from "./run-main.ts";

describe("the application's window", () => {
  let display: TestDisplay;
  let folder: string;

  beforeAll(async () => {
    display = await startDisplay();
    // The display's variables go into this process's own environment, as runMain isn't handed any.
    Object.assign(process.env, display.environment);
    folder = await mkdtemp(join(tmpdir(), "ostrel-windows-"));
    await buildTestPages(join(folder, "static"));
  });

  afterAll(async () => {
    await display.stop();
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  });

  // The given function runs while the application loads and gets the container, so a test can look
  // at the start or change it before the window shows. By default it does nothing.
  const start = async (load = async (_di: Container) => {}) => {
    const di = createContainer("main");
    di.permitSideEffects();
    registerFeature(
      di,
      applicationInformationFeature,
      applicationFeatureForElectronMain,
      varsMainFeature,
      environmentVariablesMainFeature,
      messagingFeatureForMain,
      fsMainFeature,
      electronWindowMainFeature,
      windowRecoveryFeature,
    );
    di.register(
      getInjectable({
        id: "load",
        injectionToken: onLoadOfApplicationInjectionToken,
        instantiate: () => ({ run: () => load(di) }),
      }),
    );
    substitute(di, directoryForUserDataInjectionToken, Promise.resolve(join(folder, "user-data")));

    const { desktop, end, ended } = await runMain(di, folder);
    const window = di.inject(applicationWindowInjectionToken);
    // While there is no window yet, this gives false or undefined, and polling goes on.
    await expect
      .poll(() => window.isVisible.get() && desktop.windows.current()?.isAnswering())
      .toBe(true);

    return { di, window, desktop, end, ended };
  };

  it("opens again as the user left it", async () => {
    const bounds = { x: 130, y: 90, width: 960, height: 640 };
    const first = await start();
    // Set before maximizing, so these are the bounds that the window returns to when it is normal
    // again.
    await first.window.setBounds(bounds);
    await first.window.setState("maximized");
    expect(await first.end()).toBe(0);

    // Uses the same user data as the first start, and so must find the layout saved there.
    const second = await start();
    expect(second.window.layout.get()).toMatchObject({ state: "maximized", normalBounds: bounds });
    await second.window.setState("normal");
    expect(second.window.layout.get()).toMatchObject({ state: "normal", bounds });

    const [x, y] = [210, 120];
    // Each call gives only a part of the bounds while the window stays maximized. The parts must
    // add up: x 210 and y 120 from the first, width 800 from the second, height 600 from the
    // third.
    await second.window.place({ state: "maximized", bounds: { x, y } });
    await second.window.place({ state: "maximized", bounds: { width: 800 } });
    await second.window.place({ state: "maximized", bounds: { height: 600 } });
    await second.window.setState("normal");
    expect(second.window.layout.get()).toMatchObject({ bounds: { x, y, width: 800, height: 600 } });
    await second.window.close();
    expect(await second.ended).toBe(0);
  });

  it("stays hidden while main still loads: it would cover why that failed", async () => {
    await start(async (di) => {
      const { windows } = di.inject(desktopInjectionToken);
      await expect.poll(() => windows.all()).toHaveLength(1);
      // Waits for the page too, so that the window isn't hidden merely because it has nothing to
      // show.
      await windows.all()[0]?.loaded;
      // Gives a window that would show itself too early half a second to do so. Main is still
      // loading all the while, as this runs within its load.
      await setTimeout(500);
      expect(di.inject(applicationWindowInjectionToken).isVisible.get()).toBe(false);
    });
  });

  const another = {
    id: "another",
    kind: "sub-window",
    title: "Another",
    defaultWidth: 500,
    defaultHeight: 400,
    minWidth: 300,
    minHeight: 200,
    resizable: true,
  } as const;

  it("leaves the application to a window that opens as it closes", async () => {
    const { di, window, desktop, ended } = await start();
    const other = di.inject(createOstrelWindowInjectable)({
      ...another,
      getContentSource: () => ({ url: desktop.origin }),
      // Closes the application's window just before the other opens. The application must not take
      // this for the end of its last window.
      beforeOpen: () => window.close(),
    });

    await other.start();

    expect(other.isVisible.get()).toBe(true);
    // Now the last window closes, and the application ends with it.
    await other.close();
    expect(await ended).toBe(0);
  });

  it("lies on the display with its frame, however large it would be", async () => {
    const { di, desktop } = await start();
    // Larger than the display, which the checks below take to be 1600 by 1000.
    const window = di.inject(createOstrelWindowInjectable)({
      ...another,
      id: "too-large",
      defaultWidth: 3000,
      defaultHeight: 2000,
      getContentSource: () => ({ url: desktop.origin }),
    });
    await window.start();

    const run = async (program: string, ...parameters: string[]) =>
      (await promisify(execFile)(program, parameters, { env: display.environment })).stdout;
    // Relies on the new window being the active one once it has started.
    const id = await run("xdotool", "getactivewindow");
    const extents = await run("xprop", "-id", id.trim(), "_NET_FRAME_EXTENTS");
    // The property lists left, right, top and bottom in this order. From "0, 0, 24, 0" the top
    // would be 24.
    const [left = 0, right = 0, top = 0, bottom = 0] = (extents.match(/\d+/g) ?? []).map(Number);
    const { x = 0, y = 0, width = 0, height = 0 } = window.layout.get()?.bounds ?? {};

    expect(top).toBeGreaterThan(0);
    // The bounds are those of the content without its frame, so the frame is taken off at the
    // start and added at the end. With a top of 24, the content may begin at y 24 but not above.
    expect([x - left, y - top].every((start) => start >= 0)).toBe(true);
    expect(x + width + right).toBeLessThanOrEqual(1600);
    expect(y + height + bottom).toBeLessThanOrEqual(1000);
    await window.close();
  });

  it("begins anew after a start that failed", async () => {
    const { di, desktop } = await start();
    const { href } = new URL("/", desktop.origin);
    const onClose = vi.fn();
    // Each start takes the next address: the first fails on a missing page, the second is closed
    // midway, the third succeeds.
    const urls = [`${href}missing.html`, href, href];
    const window = di.inject(createOstrelWindowInjectable)({
      ...another,
      getContentSource: () => ({ url: urls.shift() ?? "" }),
      onClose,
    });

    await expect(window.start()).rejects.toThrow("missing.html");
    expect(window.isStarting.get()).toBe(false);
    // Only the application's own window is left; the failed one must not linger.
    expect(desktop.windows.all()).toHaveLength(1);
    expect(onClose).not.toHaveBeenCalled();

    // Not awaited, so that the close comes in the middle of the start. The pending start rejects,
    // and onClose is called for it, unlike after the failure above.
    const cutShort = window.start();
    await window.close();
    await expect(cutShort).rejects.toThrow("was closed while it started");
    expect(onClose).toHaveBeenCalledOnce();

    // Two starts at once must share one window, which makes two with the application's own.
    await Promise.all([window.start(), window.start()]);
    expect(desktop.windows.all()).toHaveLength(2);
    // A width of 500 on a display of 1600 leaves 1100, half of it on each side: x is 550.
    expect(window.layout.get()).toMatchObject({ bounds: { x: 550, y: 317, width: 500 } });
    await window.close();
    expect(onClose).toHaveBeenCalledTimes(2);
  });

  describe("in trouble", () => {
    it("fails to open when its page crashes while it loads, also in safe mode", async () => {
      // Takes connections but never answers, so the image keeps the page loading after its
      // document is ready. Port 0 lets the system choose a free one, known once the server
      // listens.
      const server = createServer(() => {}).listen(0, "127.0.0.1");
      // Closing alone would wait for the image's open request, so the connections are cut as well.
      onTestFinished(() => void server.close().closeAllConnections());
      await once(server, "listening");
      const { port } = server.address() as AddressInfo;
      const page = `<!doctype html><img src="http://127.0.0.1:${port}">`;
      await writeFile(join(folder, "static", "endless.html"), page);
      const { di, desktop } = await start(async (loading) =>
        loading.override(isSafeModeInjectionToken, () => true),
      );
      // Registered after the application's window has opened, so only later windows are hit, and
      // each time their document is ready, thus after a reload too.
      desktop.windows.on("opened", (opened) => {
        opened.on("documentReady", () => void opened.endProcess());
      });
      const window = di.inject(createOstrelWindowInjectable)({
        ...another,
        getContentSource: () => ({ url: `${desktop.origin}/endless.html` }),
      });

      // The page may crash before its window is even there to load it anew.
      await expect(window.start()).rejects.toThrow(
        /crashed whenever it was loaded|ended while its window opened/,
      );
      expect(desktop.windows.all()).toHaveLength(1);
    });

    it("is reloaded after eight crashes, and the application restarts in safe mode after the ninth", async () => {
      const { di, desktop } = await start();
      // The override records the request, so nothing really restarts.
      const restart = getOverrideOf(di, requestRestartOfAppInSafeModeInjectionToken);
      const [window] = desktop.windows.all();
      const addresses: unknown[] = [];

      for (let crash = 1; crash <= 8; crash += 1) {
        // Listens before the crash, or a quick reload could be missed.
        const connected = new Promise((resolve) => window?.on("pageConnected", resolve));
        await window?.endProcess();
        await connected;
        addresses.push(await window?.address());
      }

      expect(addresses).toHaveLength(8);
      // The parameter must follow the question mark directly and end the address, so eight reloads
      // may not pile it up.
      expect(addresses.at(-1)).toMatch(/\?went-down=true$/);
      expect(restart).not.toHaveBeenCalled();

      await window?.endProcess();
      await expect
        .poll(() => restart.mock.calls)
        .toEqual([[{ uiOrigin: "window-crash-recovery" }]]);
    });

    it("lets the user wait or reload while it hangs", async () => {
      const { desktop } = await start();
      const [window] = desktop.windows.all();
      const reloaded = new Promise((resolve) => window?.on("pageConnected", resolve));
      // The endless loop keeps the page from answering. The request may fail when the page is
      // reloaded, and that is of no interest here.
      window?.page.request("run", "for (;;);").catch(() => {});

      // It takes up to 15 s until a page counts as hanging.
      await expect
        .poll(() => desktop.windows.all()[1]?.isAnswering(), { timeout: 40_000 })
        .toBe(true);
      // Clicks 58 pixels from the right edge and 34 from the bottom of the second window, where
      // its reload button lies. For a window at x 100 with a width of 400 that is x 442.
      const clickReload = async () => {
        const [, question] = desktop.windows.all();

        if (question) {
          const { x, y, width, height } = question.layout().bounds;
          const button = [`${x + width - 58}`, `${y + height - 34}`];
          await promisify(execFile)("xdotool", ["mousemove", ...button, "click", "1"], {
            env: display.environment,
          });
        }

        // Undefined once the question is gone, which ends the polling below; until then each round
        // clicks again.
        return question;
      };
      // The window is there a moment before the question in it, when a key could still miss the button.
      await expect.poll(clickReload, { interval: 500 }).toBeUndefined();

      await reloaded;
      // The window object is still the same, and its page runs code again.
      expect(await window?.page.request("run", "return 1 + 1")).toBe(2);
      expect(desktop.windows.all()).toHaveLength(1);
    });
  });
});
