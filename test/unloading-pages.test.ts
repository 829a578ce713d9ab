/*
 * Checks that pages and the main process keep in touch when a page is left: what it sends while
 * unloading arrives, and a page that is returned to answers again. One desktop serves both tests,
 * started before them and stopped after. Scripts run inside the pages, while keys are pressed on
 * the desktop's display.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, it } from "vitest";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { runInPage, startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

let desktop: TestDesktop;

beforeAll(async () => {
  desktop = await startTestDesktop();
});

afterAll(() => desktop.stop());

/**
 * Rejects when xdotool exits with an error, which the search for a window's title below turns into
 * false.
 */
const actOnDisplay = (...command: readonly string[]) =>
  promisify(execFile)("xdotool", command, { env: desktop.display.environment });

const closeByKey = async (window: DesktopWindow) => {
  // The key goes to whichever window has the focus, so this one must have it first.
  await expect.poll(() => window.layout().isFocused).toBe(true);
  await actOnDisplay("key", "alt+F4");
};

it.each<[string, (window: DesktopWindow) => Promise<unknown>]>([
  ["the user closes its window", closeByKey],
  ["it is reloaded", (window) => window.reload()],
])("gets everything to main that a page sends as %s", async (how, leave) => {
  const window = await desktop.openPage();
  const received: unknown[] = [];
  const release = desktop.services.onMessage("note", (note) => received.push(note));
  // The browser takes 128 KiB at once.
  await runInPage(
    window,
    `addEventListener("beforeunload", () => {
      for (let note = 1; note <= 20; note += 1) {
        main.send("note", { note, text: "x".repeat(5_000) });
      }
    });
    document.title = "${how}";`,
  );
  // The browser learns on a way of its own that the page listens, and after it of the title.
  await expect
    .poll(() => actOnDisplay("search", "--name", how).then(Boolean, () => false))
    .toBe(true);

  await leave(window);

  // All 20 notes of 5,000 characters must arrive, though their page is being left.
  await expect.poll(() => received.length).toBe(20);
  release();
});

it("answers again after the user followed a link within the application, and went back", async () => {
  const window = await desktop.openPage();
  // A failed call becomes text that matches neither expected search, so polling goes on while
  // pages change. An empty string would pass for the page gone back to.
  const getSearch = () => runInPage(window, "return location.search").catch(() => "no answer");
  await window.loaded;
  // Navigating can end the connection before the script's answer comes back.
  await runInPage(window, `location.href = "/?next"`).catch(unlessConnectionEnded);
  await expect.poll(getSearch).toBe("?next");

  await window.runRole("back");

  await expect.poll(getSearch).toBe("");
});
