/*
 * Checks that an address given to a later start is handled by the application that already runs,
 * once in each of its processes. The later start hands the address over and exits, and the log
 * files show who handled it. Display and home are made once for the file.
 */
import { once } from "node:events";
import { glob, mkdtemp, readFile, rm, stat } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay, type TestDisplay } from "./display.ts";
import { startApplication } from "./start-application.ts";

let display: TestDisplay;
let home: string;
let userDataFolder: string;

beforeAll(async () => {
  display = await startDisplay();
  home = await mkdtemp(join(tmpdir(), "ostrel-addresses-"));
  userDataFolder = join(home, "user-data");
});

afterAll(async () => {
  await display.stop();
  await rm(home, { recursive: true, force: true, maxRetries: 10 });
});

const start = (...parameters: readonly string[]) =>
  startApplication(home, { environment: display.environment, parameters });

/** How often each process has logged a text. */
const countInLogs = async (text: string) => {
  const counts: Record<string, number> = {};

  for await (const path of glob("logs/*/*.log", { cwd: userDataFolder })) {
    const log = await readFile(join(userDataFolder, path), "utf8");
    // The key is the file's name without its folder. A text that occurs twice splits the log into
    // three pieces, which gives 2.
    counts[path.replace(/^.*\//, "")] = log.split(text).length - 1;
  }

  return counts;
};

it("opens an address of a later start once, in the application that runs, when that has loaded", async () => {
  const application = start();
  // Listens from the beginning, as an exit before this call would be missed.
  const ended = once(application, "exit");
  // The later start has to wait for the first one's socket, though the window may still be loading
  // then.
  await expect
    .poll(() => stat(join(userDataFolder, "instance.socket")).catch(() => undefined))
    .toBeDefined();

  const later = start("ostrel://app/some/place?name=anna");
  expect(await once(later, "exit")).toEqual([0, null]);

  const logged = "No handler found { url: 'ostrel://app/some/place?name=anna' }";
  const onceInEach = { "ostrel-main.log": 1, "ostrel-renderer-root-frame.log": 1 };
  await expect.poll(() => countInLogs(logged)).toEqual(onceInEach);

  // The menu's shortcut for closing the window, and with it the application.
  const page = await connectAsUser(userDataFolder);
  await page.keyboard.press("Control+Shift+W").catch(() => {});
  expect(await ended).toEqual([0, null]);
  // Counts again after the exit, so an address opened a second time late on is noticed too.
  expect(await countInLogs(logged)).toEqual(onceInEach);
});
