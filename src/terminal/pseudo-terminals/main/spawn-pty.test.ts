/*
 * Checks with a real `bash` that `kill` ends a shell and what it has started in the background,
 * whatever the shell is busy with. Each case brings the shell into another state before its
 * terminal goes.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { varsMainFeature } from "#core/platform/main/feature.ts";
import { spawnPtyInjectionToken } from "./contracts.ts";
import { pseudoTerminalsFeature } from "./feature.ts";

/**
 * Signal 0 only asks whether the process exists: `kill` returns true if so and throws if not.
 */
const isRunning = (id: number) => {
  try {
    return process.kill(id, 0);
  } catch {
    return false;
  }
};

it.each([
  ["waits for a command", "", ""],
  ["is in the middle of a key sequence", "", "\x1b"],
  ["searches its history", "", "\x12"],
  ["doesn't care for the end of its terminal", "trap '' HUP; while :; do sleep 1; done\r", ""],
])("ends a shell that %s", async (_, command, keys) => {
  const di = createContainer("main");
  registerFeature(di, varsMainFeature, pseudoTerminalsFeature);
  di.permitSideEffects();
  const spawn = await di.inject(spawnPtyInjectionToken);
  const shell = spawn("bash", ["--norc"], {
    cwd: "/",
    env: { PATH: "/usr/bin:/bin", PS1: "ready$ ", HISTFILE: "" },
    cols: 80,
    rows: 30,
    name: "xterm",
  });
  const ended = new Promise((resolve) => shell.onExit(resolve));
  let output = "";
  shell.onData((text) => {
    output += text;
  });
  await expect.poll(() => output).toContain("ready$");
  shell.write("sleep 1000 & echo program $!\r");
  // The typed line is echoed after the prompt and with "$!" in it, so only the output itself has
  // "program" and digits at the beginning of a line.
  await expect.poll(() => output).toMatch(/^program \d+/m);
  const program = Number(/^program (\d+)/m.exec(output)?.[1]);
  shell.write(command);
  shell.write(keys);
  // Lets the shell read the keys, so that it is in the state of the case when it is ended.
  await new Promise((resolve) => setTimeout(resolve, 200));

  shell.kill();

  await ended;
  // Leaves room for the grace of one second, after which `kill` ends what is left of the program
  // tree.
  await expect.poll(() => [shell.pid, program].filter(isRunning), { timeout: 4_000 }).toEqual([]);
});
