/*
 * Starts the application as a process of its own on a test display, and checks how it starts, ends
 * and gets on with the system around it. Each test has a new home, and the path of the user data
 * in it is the mark by which the test's processes are found, also to kill them afterwards. Most
 * tests reach the window through a helper that waits until the page has drawn something.
 */
import { execFile } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, readdir, readFile, realpath, rm, writeFile } from "node:fs/promises";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable } from "node:stream";
import { text } from "node:stream/consumers";
import { promisify } from "node:util";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from "vitest";
import { getCliProgram } from "#shell/command-line/places.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay, type TestDisplay } from "./display.ts";
import { startApplication } from "./start-application.ts";

describe("the application", () => {
  let display: TestDisplay;
  let home: string;
  let userDataFolder: string;

  beforeAll(async () => {
    display = await startDisplay();
  });

  afterAll(() => display.stop());

  beforeEach(async () => {
    home = await mkdtemp(join(tmpdir(), "ostrel-application-"));
    userDataFolder = join(home, "user-data");
  });

  afterEach(async () => {
    // A test that failed midway may leave processes behind. They are killed before the home is
    // removed, as they could still write to it.
    const processes = await runningProcesses();
    for (const id of processes) {
      process.kill(id, "SIGKILL");
    }
    await rm(home, { recursive: true, force: true, maxRetries: 10 });
  });

  // A pipe that nobody reads can fill up and stall the process, so only tests that read the output
  // ask for one.
  const start = (environment = display.environment, output: "ignore" | "pipe" = "ignore") =>
    startApplication(home, { environment, output });

  /** The first window's page, once it shows something. */
  const getDrawnPage = async () => {
    const page = await connectAsUser(userDataFolder);
    await page.locator("#app > *").first().waitFor({ state: "attached" });

    return page;
  };

  /** The application's own process and all that it started name its folder. */
  const runningProcesses = async (argument = "") => {
    // In /proc each process has a folder named by its number. One that ends before its command
    // line is read counts as empty and drops out below.
    const ids = (await readdir("/proc")).filter((name) => /^\d+$/.test(name));
    const processes = await Promise.all(
      ids.map(async (id) => ({
        id: Number(id),
        command: await readFile(`/proc/${id}/cmdline`, "utf8").catch(() => ""),
      })),
    );

    // The empty default is part of every command line, so the folder alone decides then.
    return processes
      .filter(({ command }) => command.includes(userDataFolder) && command.includes(argument))
      .map(({ id }) => id);
  };

  const expectNothingRuns = () => expect.poll(() => runningProcesses()).toEqual([]);

  it("ends with its last window, and leaves nothing running", async () => {
    const application = start();
    const page = await getDrawnPage();
    const { port } = new URL(page.url());
    // A connection that stays open and sends nothing must not keep the application from ending.
    const idler = connect(Number(port), "127.0.0.1");
    await once(idler, "connect");

    await page.close();

    expect(await once(application, "exit")).toEqual([0, null]);
    await expectNothingRuns();
    idler.destroy();
  });

  it("says so when its browser fails", async () => {
    const application = start(display.environment, "pipe");
    await getDrawnPage();
    // The flag picks the browser out of all processes that name the folder.
    const browser = await runningProcesses("--no-startup-window");

    for (const id of browser) {
      process.kill(id, "SIGKILL");
    }

    // The output is read while waiting for the exit, so that none of it is missed.
    const [[code], output] = await Promise.all([
      once(application, "exit"),
      text(application.stdout as Readable),
    ]);
    expect(code).toBe(1);
    expect(output).toContain("ended with SIGKILL");
  });

  it("leaves no window behind when it is killed, and starts again at once", async () => {
    const killed = start();
    await connectAsUser(userDataFolder);
    // SIGKILL can't be caught, so the application has no chance to clean up after itself.
    killed.kill("SIGKILL");
    await once(killed, "exit");

    // Starts without waiting for the processes of the killed one to end.
    const next = start();
    await getDrawnPage();

    next.kill("SIGKILL");
    await expectNothingRuns();
  });

  it("runs once: a second start ends, and brings the first one's window to the front", async () => {
    start();
    const page = await getDrawnPage();
    const session = await page.context().newCDPSession(page);
    const { windowId } = await session.send("Browser.getWindowForTarget");
    const stateOfWindow = async () =>
      (await session.send("Browser.getWindowBounds", { windowId })).bounds.windowState;
    // Minimized first, so that coming to the front can be seen as a change back to "normal".
    await session.send("Browser.setWindowBounds", {
      windowId,
      bounds: { windowState: "minimized" },
    });
    await expect.poll(() => stateOfWindow()).toBe("minimized");

    // The parameter asks for the state to be cleared, which a second start must not do.
    const second = startApplication(home, {
      environment: display.environment,
      parameters: ["--clear-state"],
    });

    expect(await once(second, "exit")).toEqual([0, null]);
    // Nothing may be taken away from the application that runs.
    expect(await readdir(userDataFolder)).toContain("persisted-state");
    await expect.poll(() => stateOfWindow()).toBe("normal");
  });

  it("shows itself to a user who starts it while it still starts hidden", async () => {
    const { environment } = display;
    startApplication(home, { environment, parameters: ["--hidden"] });
    // The socket is there early in the start, so the next start meets an application that was told
    // to stay hidden.
    await expect.poll(() => readdir(userDataFolder).catch(() => [])).toContain("instance.socket");

    expect(await once(start(), "exit")).toEqual([0, null]);

    await getDrawnPage();
  });

  it("answers the command-line client that comes with it", async () => {
    start();
    const client = join("resources", getCliProgram(process.platform, process.arch));
    // Node leaves out variables that are undefined, so a socket named in the environment of the
    // test run can't lead the client elsewhere.
    const env = { ...process.env, HOME: home, OSTREL_CLI_API_SOCKET: undefined };
    const callClient = async () => {
      const { stdout } = await promisify(execFile)(client, ["--help"], { env });

      return stdout;
    };

    // Until the application answers, the client's error is turned into text that doesn't match,
    // and polling goes on.
    await expect.poll(() => callClient().catch(String)).toMatch(/^Usage: ostrel <command>\n/);
  });

  it("opens links in the system's browser, and stays as it is", async () => {
    const opened = join(home, "opened");
    // The test's own xdg-open writes the address it gets to a file, with the line break that echo
    // adds. The mode makes it executable.
    await writeFile(join(home, "xdg-open"), `#!/bin/sh\necho "$1" > "${opened}"`, {
      mode: 0o755,
    });
    // Programs are found as in the user's own terminal.
    await writeFile(join(home, ".profile"), `PATH="${home}:$PATH"`);
    start();
    const page = await getDrawnPage();

    await page.evaluate(`open("https://example.com/docs")`);
    await expect
      .poll(() => readFile(opened, "utf8").catch(() => ""))
      .toBe("https://example.com/docs\n");

    // Leaving by the page's own address must also end up in the browser, and the page must keep
    // its content.
    await page.evaluate(`location.href = "https://example.com/news"`);
    await expect.poll(() => readFile(opened, "utf8")).toBe("https://example.com/news\n");
    expect(await page.locator("#app > *").count()).toBeGreaterThan(0);
  });

  it("writes down what its time goes into when asked to", async () => {
    // TMPDIR points to the home, where the profile is looked for below and removed with the rest.
    const application = start({ ...display.environment, OSTREL_PROFILE: "startup", TMPDIR: home });
    const page = await getDrawnPage();
    await page.close();
    await once(application, "exit");

    const [file = ""] = (await readdir(home)).filter((name) => name.endsWith(".cpuprofile"));
    expect(file).toMatch(/^ostrel-main-profile-startup-[\dT-]+Z\.cpuprofile$/);
    expect(JSON.parse(await readFile(join(home, file), "utf8")).samples.length).toBeGreaterThan(0);
  });

  it("writes to no disk what its pages keep for the next page", async () => {
    const application = start();
    const page = await getDrawnPage();
    // Session storage outlives a reload, so the value must still be there, though it may not reach
    // the disk.
    await page.evaluate(() => sessionStorage.setItem("screen", "open-sesame"));
    await page.reload();
    expect(await page.evaluate(() => sessionStorage.getItem("screen"))).toBe("open-sesame");
    // Follows links to the real folder, which must lie in /dev/shm, a file system in memory.
    const folder = await realpath(join(home, "user-data", "Browser", "Default", "Session Storage"));
    expect(folder).toContain("/dev/shm/");

    // Sends SIGTERM, which leaves the application time to remove that folder.
    application.kill();
    await once(application, "exit");
    await expect(readdir(folder)).rejects.toThrow();

    // The browser would write it with two bytes for each character.
    const secret = [..."open-sesame"].join("\\x00?");
    // The pattern allows a zero byte between the letters, as in "o\x00?p", so it finds one and two
    // bytes per character. Grep exits with 1 if nothing matches and with 2 on an error, so a
    // failed search can't pass for an empty one.
    const found = promisify(execFile)("grep", ["-rlaP", secret, home]);
    await expect(found).rejects.toMatchObject({ code: 1, stdout: "" });
  });

  it("runs no script that somebody writes into its page", async () => {
    start();
    const page = await getDrawnPage();

    // The evaluated code itself does run; only the inline script that it appends must not, which
    // would change the title.
    await page.evaluate(`{
      const script = document.createElement("script");
      script.textContent = "document.title = 'Run'";
      document.head.append(script);
    }`);

    expect(await page.title()).toBe("Ostrel");
  });

  it("says in a window of its own why it can't start from a menu", async () => {
    // A file where the folder for user data belongs makes the start fail.
    await writeFile(userDataFolder, "");
    const options = ["search", "--name", "Ostrel could not start"];
    // The search fails while no window has the title, which becomes an empty text and lets polling
    // go on.
    const findWindow = () =>
      promisify(execFile)("xdotool", options, { env: display.environment }).then(
        ({ stdout }) => stdout.trim(),
        () => "",
      );

    // What the window needs for itself goes with the home.
    const application = start({ ...display.environment, TMPDIR: home });
    expect(await once(application, "exit")).toEqual([1, null]);
    // Looked for after the process has exited, so the window must outlive it.
    await expect.poll(findWindow).not.toBe("");
  });

  it("says what to install when there is no browser", async () => {
    // No program can be found on this path, and so no browser either.
    const application = start({ ...display.environment, PATH: "/nowhere" }, "pipe");
    const [[code], output] = await Promise.all([
      once(application, "exit"),
      text(application.stderr as Readable),
    ]);

    expect(code).toBe(1);
    // Without flags the dot matches no line break, so the whole error output must be this one
    // line.
    expect(output).toMatch(/^Ostrel needs Chromium .* install the package "chromium".*\n$/);
  });
});
