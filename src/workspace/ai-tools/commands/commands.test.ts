/*
 * Checks the command lines that an AI tool's declaration leads to, using a made-up tool in a real
 * container. One test runs the launch command in real shells, with a script in the tool's place
 * that writes down the argument it got, and compares this with the prompt. The other compares the
 * text of launch and resume commands without running them.
 */
import { execFileSync, spawnSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { computed } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { resolveForShell } from "#core/container/for-shells.ts";
import { provide } from "#core/container/injectable.ts";
import { shellStartupArgsByFamily } from "#core/utilities/shells/shell-startup.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import { cliSocketInjectionToken } from "#shell/command-line/contracts.ts";
import {
  getAiCommandForTerminalInjectionToken,
  getResumeAiCommandForTerminalInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { getAiToolInjectableBunch } from "#workspace/ai-tools/declaring/contracts.ts";
import { launchedBy, resumingElseLaunching, type WriteAiToolCommand } from "./contracts.ts";

const launch: WriteAiToolCommand = ({ quote, prompt }) =>
  prompt ? `asker --ask ${quote(prompt)}` : "asker";

const getTool = () => {
  const di = createContainer("window");
  registerFeature(
    di,
    getFeature({
      id: "asker",
      register: (scope) =>
        scope.register(
          provide(cliSocketInjectionToken, () => computed(() => ({ path: "/s", address: "/s" }))),
          getAiToolInjectableBunch({
            kind: "asker",
            orderNumber: 10,
            instructionsFilename: "AGENTS.md",
            skillsDirectory: "skills",
            getCliCommand: launchedBy(launch),
            getResumeCliCommand: resumingElseLaunching(() => "asker --continue", launch),
            // A plain function is allowed here, and giving nothing says that the tool can't do
            // this.
            getOpenToolInExternalTerminalCliCommand: () => undefined,
          }),
        ),
    }),
  );

  return {
    launch: di.injectMany(getAiCommandForTerminalInjectionToken.for("asker")),
    resume: di.injectMany(getResumeAiCommandForTerminalInjectionToken.for("asker")),
  };
};

/**
 * `:` does nothing and succeeds. For a program that can't be started the status is null, which
 * counts as not installed.
 */
const isInstalled = (shell: string) => spawnSync(shell, ["-c", ":"]).status === 0;

it.each(["bash", "zsh", "fish", "sh"])(
  "hands a first prompt over as it is, in %s",
  async (shell) => {
    if (!isInstalled(shell)) {
      // The test passes unchecked where the shell is missing.
      return;
    }

    const folder = mkdtempSync(join(tmpdir(), "ai-tool-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    // `$1` is `--ask`, so `$2` is the prompt. `printf "%s"` adds no newline and leaves backslashes
    // alone, so the file can be compared exactly.
    writeFileSync(join(folder, "asker"), '#!/bin/sh\nprintf "%s" "$2" > "$RECEIVED"\n', {
      mode: 0o755,
    });
    const received = join(folder, "received");
    // Holds what a shell would change or run if the quoting let it: both quotes, `$(…)`,
    // backticks, a backslash, a newline, a variable and `!!`.
    const prompt = 'Why\'s $(echo x) `y` \\ "z" failing?\nAnd \u2019this\u2019 \u{1f419} $HOME !!';
    const family = shellFamilyOf(detectShellType(shell));
    const command = (await resolveForShell(getTool().launch, family)({ prompt })) as string;

    execFileSync(shell, shellStartupArgsByFamily[family](shell, command), {
      env: {
        ...process.env,
        PATH: [folder, process.env.PATH].join(delimiter),
        RECEIVED: received,
      },
      stdio: "ignore",
    });

    expect(execFileSync("cat", [received], { encoding: "utf8" })).toBe(prompt);
  },
);

it("starts a conversation only where there is none to go on with", async () => {
  const { launch: launches, resume } = getTool();

  // An empty prompt counts as none, and resuming drops even one that is given.
  expect([
    await resolveForShell(launches, "posix")({ prompt: "" }),
    await resolveForShell(resume, "posix")({ prompt: "left out" }),
    await resolveForShell(resume, "powershell")({}),
  ]).toEqual(["asker", "asker --continue || asker", "asker --continue; if (-not $?) { asker }"]);
});
