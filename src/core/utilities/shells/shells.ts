export type ShellType = "powershell" | "cmd" | "bash" | "zsh" | "fish" | "sh" | "unknown";

/** Shells of one family are started, and have their texts quoted, alike. */
export type ShellFamily = "posix" | "fish" | "cmd" | "powershell";

const programNames: readonly (readonly [RegExp, ShellType])[] = [
  [/powershell|pwsh/, "powershell"],
  [/cmd(\.exe|$)/, "cmd"],
  [/bash/, "bash"],
  [/zsh/, "zsh"],
  [/fish/, "fish"],
  [/^sh(\.exe)?$/, "sh"],
];

/**
 * Tells a shell by the name of its program, not by the folders it lies in. A shell that is not known
 * counts as PowerShell when asked so, which is the best guess on Windows.
 */
export const detectShellType = (shellPath: string, treatUnknownAsPowershell = false): ShellType => {
  const program = shellPath.toLowerCase().split(/[\\/]/).at(-1) ?? "";
  const [, shellType] = programNames.find(([name]) => name.test(program)) ?? [];

  return shellType ?? (treatUnknownAsPowershell ? "powershell" : "unknown");
};

export const shellFamilyOf = (shellType: ShellType): ShellFamily => {
  switch (shellType) {
    case "fish":
    case "cmd":
    case "powershell":
      return shellType;
    default:
      return "posix";
  }
};
