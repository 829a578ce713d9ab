/*
 * Tests the login shell support at three levels. The first group runs real shells against a
 * temporary home with profiles written for each test, and covers output noise, background
 * processes, failures and timeouts. The next test runs the sync in a container with a substituted
 * shell answer, and the last one is a table for the locale conversion.
 */
import { execFileSync } from "node:child_process";
import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import {
  environmentVariableAccessInjectionToken,
  environmentVariablesInjectionToken,
} from "#core/platform/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { computeShellEnvironmentInjectable } from "../contracts.ts";
import { toUtf8Locale } from "../locale.ts";
import { loginShellMainFeature } from "./feature.ts";
import { readShellEnvironment } from "./read-shell-environment.ts";
import { ownEnvironmentInjectable, syncShellEnvironmentInjectable } from "./sync.ts";

/**
 * For an unknown shell "command -v" exits with an error, which execFileSync throws; that becomes
 * undefined.
 */
const find = (shell: string) => {
  try {
    return execFileSync("sh", ["-c", `command -v ${shell}`], { encoding: "utf8" }).trim();
  } catch {
    return undefined;
  }
};

describe("reading the environment of a shell", () => {
  let home: string;

  beforeEach(async () => {
    home = await mkdtemp(join(tmpdir(), "login-shell-"));
    onTestFinished(() => rm(home, { recursive: true, force: true }));
  });

  // Writes the same lines to the startup files of all four shells, so a test need not know which
  // file its shell reads. The lines therefore have to be valid in each shell that the test runs.
  const writeProfile = async (...lines: readonly string[]) => {
    await mkdir(join(home, ".config/fish"), { recursive: true });

    for (const name of [".profile", ".bash_profile", ".zprofile", ".config/fish/config.fish"]) {
      await writeFile(join(home, name), `${lines.join("\n")}\n`);
    }
  };

  // The environment is given in full, so nothing of the machine's own gets in. TERM has an odd
  // value to show that it comes back unchanged.
  const read = (shell: string, signal = new AbortController().signal) =>
    readShellEnvironment(shell, { HOME: home, PATH: "/usr/bin:/bin", TERM: "mine" }, signal);

  it.each(["sh", "bash", "zsh", "fish"])("has %s log in, whatever it says", async (name) => {
    const shell = find(name);

    // Passes without checking anything where the shell is not installed.
    if (!shell) {
      return;
    }

    const history = join(home, "history");
    // Quotes and braces in the value would upset careless parsing, and the two echoes put noise on
    // both outputs. The history line is left out for fish, which has no such assignments.
    await writeProfile(
      "export TOOL='a \"b\" {c}'",
      "echo Welcome",
      "echo oh no >&2",
      ...(name === "fish" ? [] : [`HISTFILE=${history} HISTSIZE=9 SAVEHIST=9`]),
    );

    expect(await read(shell)).toEqual(
      result.ok(expect.objectContaining({ TOOL: 'a "b" {c}', TERM: "mine" })),
    );
    // Reading must leave no trace in the user's history. A missing file and an empty one both
    // pass.
    expect(await readFile(history, "utf8").catch(() => "")).toBe("");
  });

  it("does not wait for what a profile has started", async () => {
    // The background process inherits the output of the shell and holds it open for three seconds.
    // Waiting for that output to close would break the limit of 2.5 seconds below.
    await writeProfile("sleep 3 &");
    const start = performance.now();

    expect((await read("/bin/sh")).isOk).toBe(true);
    expect(performance.now() - start).toBeLessThan(2_500);
  });

  it("tells why there is none, and nothing of what the environment holds", async () => {
    // The trap turns the exit code into 3 after the profile has run, so the reading fails although
    // the secret has been exported by then.
    await writeProfile("export PASSWORD=secret", "trap 'exit 3' EXIT");
    const failed = await read("/bin/sh");

    expect(failed).toMatchObject({
      isOk: false,
      error: expect.stringMatching(/^Shell did not exit successfully: .*"code": 3/s),
    });
    // The whole result is searched, as an error may end up in a log.
    expect(JSON.stringify(failed)).not.toContain("secret");
    expect(await read("/no/shell")).toMatchObject({
      error: expect.stringContaining("Failed to spawn /no/shell"),
    });
  });

  it("gives up on a shell that has ended while something else keeps its output open", async () => {
    // setsid gives the sleep a session of its own, so it outlives the shell and keeps the output
    // open. The shell itself ends at once with 1, yet the expected error is the timeout.
    await writeProfile("setsid sleep 3 &", "exit 1");

    expect(await read("/bin/sh", AbortSignal.timeout(300))).toMatchObject({
      error: expect.stringMatching(/^timeout: /),
    });
  });

  it("gives up, with all that the shell has started", async () => {
    // A random length between 60 and 61 seconds marks this very process, so pgrep does not find
    // the sleep of another run.
    const marker = `${60 + Math.random()}`;
    await writeProfile(`sleep ${marker}`);

    expect(await read("/bin/sh", AbortSignal.timeout(300))).toMatchObject({
      error: expect.stringMatching(/^timeout: /),
    });
    // pgrep exits with an error when nothing matches, so the throw means that the process is gone.
    // It is tried repeatedly because a process may take a moment to end.
    await vi.waitFor(() =>
      expect(() => execFileSync("pgrep", ["-f", `sleep ${marker}`])).toThrow(),
    );
  });
});

it("hands it to all that the application starts", async () => {
  const di = createContainer("main");
  registerFeature(di, loginShellMainFeature);
  runAllTestUtilityRunnables(di);
  // Stands in for the environment of the process, so the sync changes this object and not that of
  // the test runner.
  const own: Record<string, string> = { PATH: "/usr/bin", ONLY_HERE: "1" };
  di.override(ownEnvironmentInjectable, () => own);
  di.override(
    computeShellEnvironmentInjectable,
    () => async () => result.ok({ PATH: "/home/anna/bin:/usr/bin", LANG: "de_DE.iso88591" }),
  );
  // The application starts with its own variables, to show below what the sync replaces and what
  // it keeps.
  di.inject(environmentVariableAccessInjectionToken).update(own);

  expect(await di.inject(syncShellEnvironmentInjectable)()).toBe(true);
  // The object itself has been changed, which is what processes started later would inherit.
  expect(own.PATH).toBe("/home/anna/bin:/usr/bin");
  // The shell's values are laid over the old ones: PATH is replaced, ONLY_HERE stays although the
  // shell did not name it, and LANG has been turned into its UTF-8 form.
  expect(di.inject(environmentVariablesInjectionToken).get()).toEqual({
    PATH: "/home/anna/bin:/usr/bin",
    LANG: "de_DE.UTF-8",
    ONLY_HERE: "1",
  });
});

// In turn: no character set, UTF-8 already, the same in another spelling, another character set
// with a modifier, and no locale at all, where that of the system is used.
it.each([
  ["en_US", "en_US.UTF-8"],
  ["de_DE.UTF-8", "de_DE.UTF-8"],
  ["en_US.utf8", "en_US.utf8"],
  ["de_DE.ISO-8859-15@euro", "de_DE.UTF-8@euro"],
  [undefined, "pt_BR.UTF-8"],
])("takes the locale %s for %s", (lang, locale) => {
  expect(toUtf8Locale(lang, "pt-BR")).toBe(locale);
});
