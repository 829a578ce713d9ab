/*
 * Runs the command line built for Linux in a real `sh`, with fake terminals in a temporary folder,
 * and reads back what the innermost shell saw of title, variable and folder. The system's terminal
 * and a user's own command must give the same outcome.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { getExternalTerminalCommand } from "./external-terminal.ts";

it.each([
  ["the system's own", ""],
  ["one that the user has written a command for", "myterm '--title' {title} sh -c {command}"],
])("goes on in %s, in the folder and with the variables of the conversation", (_name, own) => {
  // The apostrophe and the blanks put the quoting of paths to the test.
  const folder = mkdtempSync(join(tmpdir(), "it's a terminal-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const outcome = join(folder, "outcome");

  // Takes "-T title -e" and "--title title", then runs the rest.
  for (const name of ["x-terminal-emulator", "myterm"]) {
    // Drops the variable and leaves the folder, so the outcome is right only if the command line
    // restores both by itself.
    writeFileSync(
      join(folder, name),
      '#!/bin/sh\ntitle="$2"; shift 2; [ "$1" = -e ] && shift\nunset KUBECONFIG; cd /; TITLE="$title" exec "$@"\n',
      { mode: 0o755 },
    );
  }

  const command = getExternalTerminalCommand("linux", own, {
    command: `printf '%s\\n' "$TITLE" "$KUBECONFIG" "$PWD" > '${outcome.replaceAll("'", "'\\''")}'`,
    dir: folder,
    env: { KUBECONFIG: "/some $(folder)/config" },
    shell: "/bin/sh",
    title: "Claude's $& answer",
  });

  execFileSync("sh", ["-c", command], {
    env: { ...process.env, PATH: [folder, process.env.PATH].join(delimiter) },
    input: "",
  });

  expect(readFileSync(outcome, "utf8")).toBe(
    `Claude's $& answer\n/some $(folder)/config\n${folder}\n`,
  );
});
