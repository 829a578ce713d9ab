/*
 * Checks the test display with real X programs: that windows appear on it with a frame, and that
 * it goes away both when stopped and when its starter dies. Whether a display exists is read from
 * its socket, together with a time.
 */
import { execFile, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished } from "vitest";
import { startDisplay } from "./display.ts";

const run = promisify(execFile);

/** Whether the display of this name is there that was there at the time. Another may have its name since. */
const isStillThere = (name: string, time: number) => {
  // The display ":99" has the socket `X99`. A missing one gives undefined instead of an error.
  const socket = statSync(`/tmp/.X11-unix/X${name.slice(1)}`, { throwIfNoEntry: false });

  return socket !== undefined && socket.ctimeMs <= time;
};

it("shows a window under its window manager, and is gone when stopped", async () => {
  const display = await startDisplay();
  // Taken once the display is up, so its socket is no younger than this. A later display of the
  // same name has a younger socket and does not count.
  const startedAt = Date.now();
  expect(isStillThere(display.name, startedAt)).toBe(true);
  const env = display.environment;
  const folder = mkdtempSync(join(tmpdir(), "ostrel-display-"));
  const picture = join(folder, "screen.png");
  onTestFinished(() => rmSync(folder, { recursive: true }));

  const program = spawn("xmessage", ["Hello"], { env, stdio: "ignore" });
  const programEnded = once(program, "exit");
  const found = await run(
    "xdotool",
    ["search", "--sync", "--onlyvisible", "--name", "^xmessage$"],
    { env },
  );
  const frame = await run("xprop", ["-id", found.stdout.trim(), "_NET_FRAME_EXTENTS"], { env });
  // The numbers are the frame's left, right, top and bottom. A top above 0 is the title bar that
  // the window manager adds.
  expect(frame.stdout).toMatch(/= \d+, \d+, [1-9]/);

  await display.screenshot(picture);
  const colours = await run("identify", ["-format", "%k", picture]);
  // `%k` counts the different colours, and an empty screen would have just one.
  expect(Number(colours.stdout)).toBeGreaterThan(1);

  await display.stop();
  // The program is never killed here: it ends because its display does.
  await programEnded;
  expect(isStillThere(display.name, startedAt)).toBe(false);
});

it("ends with the process that started it, however that ends", async () => {
  const script = `
    import { startDisplay } from "${import.meta.dirname}/display.ts";
    console.log((await startDisplay()).name);
    process.kill(process.pid, "SIGKILL");
  `;
  const starter = spawn(process.execPath, ["--input-type=module", "--eval", script]);
  const [output] = await once(starter.stdout, "data");
  const startedAt = Date.now();
  const name = String(output).trim();
  expect(name).toMatch(/^:\d+$/);

  await expect.poll(() => isStillThere(name, startedAt)).toBe(false);
});
