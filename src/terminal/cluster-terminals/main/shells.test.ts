/*
 * Starts the shells installed on this computer with the arguments the app would give them, and
 * types commands as a user would. Each test gets a temporary home whose profiles set PATH,
 * KUBECONFIG and NO_PROXY to values that lead away from the cluster. The init files written beside
 * them have to win over those profiles without losing the rest of them.
 */
import { execFileSync } from "node:child_process";
import { chmod, mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { spawn } from "@lydell/node-pty";
import { afterEach, beforeEach, expect, it } from "vitest";
import { getBashInitFile, getZshInitFile } from "./init-files.ts";
import { getShellArgs, getZshVariables } from "./shell-args.ts";

// What a user types into his own shell, whose profiles know nothing of the cluster

const isInstalled = (shell: string) => {
  // "command -v" fails for an unknown program, which makes execFileSync throw; undefined then
  // means not installed.
  try {
    return execFileSync("sh", ["-c", `command -v ${shell}`], { encoding: "utf8" }).trim();
  } catch {
    return undefined;
  }
};

/** Nothing in the names of folders may be taken for more than a name. */
const oddName = 'a $(touch broken) `touch broken` "b" $HOME \\ it\'s';

let home: string;
let kubectlFolder: string;
let initFolder: string;

beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), "shells-"));
  // All folders that end up in init files lie below the odd name, so wrong quoting shows in every
  // shell tested.
  kubectlFolder = join(home, oddName, "kubectl");
  initFolder = join(home, oddName, "init");
  const programsFolder = join(home, oddName, "programs");
  const profile = [
    "export PATH=/usr/bin:/bin KUBECONFIG=/other NO_PROXY=corp.local,localhost",
    "export GREETING='from my profile'",
  ].join("\n");

  for (const folder of [kubectlFolder, initFolder, programsFolder, join(home, ".config/fish")]) {
    await mkdir(folder, { recursive: true });
  }

  // Prints its own mark and the KUBECONFIG it was given, so one line of output proves both that
  // the right program was found and that it would reach the right cluster.
  await writeFile(join(kubectlFolder, "kubectl"), '#!/bin/sh\necho "our kubectl, $KUBECONFIG"\n');
  await chmod(join(kubectlFolder, "kubectl"), 0o755);
  await writeFile(
    join(initFolder, ".bash_set_path"),
    getBashInitFile({ kubectlFolder, programsFolder }),
  );
  await writeFile(join(initFolder, ".zlogin"), getZshInitFile({ kubectlFolder, programsFolder }));

  // One profile each for bash, zsh and fish, all with the same lines.
  for (const name of [".bash_profile", ".zshrc", ".config/fish/config.fish"]) {
    await writeFile(join(home, name), `${profile}\n`);
  }
});

afterEach(() => rm(home, { recursive: true, force: true }));

const type = async (shell: string, commands: string) => {
  const path = isInstalled(shell) as string;
  const environment = {
    HOME: home,
    PATH: `${initFolder}:${kubectlFolder}:/usr/bin:/bin`,
    KUBECONFIG: "/our kubeconfig",
    TERM: "xterm",
  };
  const args = getShellArgs({
    shell: path,
    kubeconfig: environment.KUBECONFIG,
    directoryForInitScripts: initFolder,
    firstFolders: [kubectlFolder],
    userArgs: [],
    isWindows: false,
  });
  // With 500 columns the long paths and answers aren't wrapped, which would break up the texts
  // looked for.
  const pty = spawn(path, [...args], {
    cwd: home,
    env: { ...environment, ...(shell === "zsh" && getZshVariables(environment, initFolder)) },
    cols: 500,
  });
  const { promise, resolve } = Promise.withResolvers<string>();
  let output = "";
  pty.onData((data) => {
    output += data;
  });
  pty.onExit(() => resolve(output));
  // Written without waiting for a prompt, as the terminal keeps input until the shell reads it.
  // The added exit ends the shell and so resolves the promise.
  pty.write(`${commands}; exit\r`);

  return promise;
};

it.each(["bash", "zsh", "fish", "sh"])(
  "lets %s find our kubectl, which reaches the cluster",
  async (shell) => {
    // A missing shell lets the test pass without checking anything.
    if (!isInstalled(shell)) {
      return;
    }

    const output = await type(shell, 'kubectl; echo "<$GREETING>"; ls');

    expect(output).toContain("our kubectl, /our kubeconfig");
    // Had a shell run one of the touch commands in the folder names, a file "broken" would lie in
    // the home folder, and ls would print it at the start of a line.
    expect(output).not.toMatch(/^broken/m);

    // It reads no profile.
    if (shell !== "sh") {
      expect(output).toContain("<from my profile>");
    }
  },
);

it.each(["bash", "zsh"])("lets %s go around proxies to the cluster", async (shell) => {
  if (isInstalled(shell)) {
    // The profile set "corp.local,localhost". The local addresses now come first, the user's own
    // entry is kept, and localhost isn't listed twice.
    expect(await type(shell, 'echo "<$NO_PROXY>"')).toContain("<localhost,127.0.0.1,corp.local>");
  }
});
