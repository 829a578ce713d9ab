/*
 * Puts the user's shell and operating system into words for a model: a name to show, and advice on
 * quoting, joining commands and reading variables. The advice depends on the family of the shell,
 * and a sentence on the platform's tools follows it.
 */
import type { OperatingSystem } from "#core/container/for-operating-systems.ts";
import { type ShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";

/**
 * The Record type demands a name for every ShellType, so a shell added there without one fails to
 * compile.
 */
const displayNames: Readonly<Record<ShellType, string>> = {
  powershell: "PowerShell",
  cmd: "Command Prompt (cmd.exe)",
  bash: "Bash",
  zsh: "Zsh",
  fish: "Fish",
  sh: "POSIX Shell (sh)",
  unknown: "Unknown Shell",
};

export const getShellDisplayName = (shell: ShellType): string => displayNames[shell];

const tools: Readonly<Record<OperatingSystem, string>> = {
  linux: "The tools are those of GNU, as a rule: `sed -i 's/a/b/' file`, `date -d yesterday`.",
  darwin: "The tools are those of BSD: `sed -i '' 's/a/b/' file`, `date -v-1d`.",
  win32: "Paths have backslashes, and programs end in .exe.",
};

/** The rules by which a model writes commands that run in a shell. */
export const getShellSpecificGuidance = (shell: ShellType, platform: OperatingSystem): string => {
  // Picked by family, so shells of one family share their advice.
  const guidance = {
    posix:
      "Join commands with `&&`, put texts between single quotes, and read a variable with `$NAME`.",
    fish: "Join commands with `; and`, put texts between single quotes, and write `(command)` where other shells have `$(command)`. There are no here-documents.",
    cmd: "Join commands with `&&`, put texts between double quotes, and read a variable with `%NAME%`. Single quotes have no meaning.",
    powershell:
      "Join commands with `;`, put texts between single quotes, and read a variable of the environment with `$env:NAME`. `&&` is not known to every version.",
  }[shellFamilyOf(shell)];

  // Fish on darwin, for example, gets the fish rules, then the BSD examples, then the request to
  // avoid prompts.
  return `${guidance} ${tools[platform]} Nobody can answer a question that a command asks, so let it ask none.`;
};
