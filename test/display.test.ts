import { execFile, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished, vi } from "vitest";
import { startDisplay } from "./display.ts";

const run = promisify(execFile);
const socketOf = (name: string) => `/tmp/.X11-unix/X${name.slice(1)}`;

it("shows a window under its window manager, and is gone when stopped", async () => {
  const display = await startDisplay();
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
  expect(frame.stdout).toMatch(/= \d+, \d+, [1-9]/);

  await display.screenshot(picture);
  const colours = await run("identify", ["-format", "%k", picture]);
  expect(Number(colours.stdout)).toBeGreaterThan(1);

  await display.stop();
  await programEnded;
  expect(existsSync(socketOf(display.name))).toBe(false);
});

it("ends with the process that started it, however that ends", async () => {
  const script = `
    import { startDisplay } from "${import.meta.dirname}/display.ts";
    console.log((await startDisplay()).name);
    process.kill(process.pid, "SIGKILL");
  `;
  const starter = spawn(process.execPath, ["--input-type=module", "--eval", script]);
  const [name] = await once(starter.stdout, "data");
  const socket = socketOf(String(name).trim());
  expect(socket).toMatch(/X\d+$/);

  await vi.waitUntil(() => !existsSync(socket));
});
