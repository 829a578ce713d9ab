/*
 * Takes one real sh through the states in which text may or may not be typed for the user. The
 * listener is called directly, with a shell registered under "tab", and ps really runs to tell
 * which program has the terminal. The steps build on each other: each waits for the screen to show
 * the state it needs.
 */
import { execFileSync } from "node:child_process";
import { spawn } from "@lydell/node-pty";
import { expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { result } from "#core/utilities/results/result.ts";
import { execFileInjectionToken } from "#storage/child-processes/contracts.ts";
import { createRunningShell } from "#terminal/pseudo-terminals/main/running-shell/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { runningShellsInjectable } from "./running-shells.ts";
import { isShellInFrontInjectable, typeAtPromptListenerInjectable } from "./type-at-prompt.ts";

// Skipped on Windows, which has neither /bin/sh nor this way of asking ps.
it.skipIf(process.platform === "win32")(
  "types only where a shell waits for a command, and nothing of one is written",
  async () => {
    const di = createContainer("main");
    di.register(isShellInFrontInjectable, runningShellsInjectable, typeAtPromptListenerInjectable);
    substitute(di, execFileInjectionToken, async ({ filePath, args = [] }) =>
      result.ok(execFileSync(filePath, args, { encoding: "utf8" })),
    );
    // A fixed prompt makes it possible to wait for the moment the shell is ready.
    const pty = spawn("/bin/sh", [], { env: { PS1: "ready$ " } });
    onTestFinished(() => pty.kill());
    let screen = "";
    pty.onData((text) => {
      screen += text;
    });
    const shell = createRunningShell(pty);
    di.inject(runningShellsInjectable).set("tab", shell);
    const type = (text: string, isLocal = true) =>
      di
        .inject(typeAtPromptListenerInjectable)
        .handler({ clusterId: "", tabId: "tab", text, isLocal });
    const sees = (text: string) => expect.poll(() => screen).toContain(text);
    await sees("ready$ ");

    // Nothing has been typed yet, so this is allowed without looking at the prompt. It leaves a
    // begun line, which is why the next call is refused.
    expect(await type("echo one")).toBe(true);
    expect(await type("; echo two")).toBe(false);

    shell.write("\r");
    await sees("one\r\nready$ ");
    // The prompt is back, but a shell that isn't local can't be checked with ps and is refused
    // once something has been typed.
    expect(await type("id", false)).toBe(false);

    shell.write("read secret\r");
    await sees("read secret\r\n");
    // The shell itself reads here, so ps would call it in front. The empty line gives away that
    // this is no prompt.
    expect(await type("what is no secret")).toBe(false);
    shell.write("\r");
    await sees("read secret\r\n\r\nready$ ");
    shell.write("for each in 1 2\r");
    await sees("1 2\r\n> ");
    // "> " asks for the rest of a command, so "rm each" would become part of the loop.
    expect(await type("rm each")).toBe(false);
    shell.write("do true; done\r");
    await sees("done\r\nready$ ");
    expect(await type("cat")).toBe(true);

    shell.write("\r");
    await sees("ready$ cat\r\n");
    // The echo of "cat" may appear before the program has taken the terminal, hence the polling.
    await expect.poll(() => di.inject(isShellInFrontInjectable)(pty.pid)).toBe(false);
    expect(await type("what the user edits")).toBe(false);

    // The terminal itself tells where its cursor is.
    const typed = shell.typed();
    // This is a terminal's answer, row 1 and column 8, and not a keystroke. typed() must return
    // the very same object, since the listener compares by identity to notice that the user went
    // on.
    shell.write("\x1b[1;8R");
    expect(shell.typed()).toBe(typed);
  },
);
