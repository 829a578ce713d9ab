import { basename, join } from "node:path";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import { shellStartupArgsByFamily } from "#core/utilities/shells/shell-startup.ts";

/** The arguments with which a shell ends up with our folders first on its PATH, whatever its profiles do. */
export const getShellArgs = ({
  shell,
  kubeconfig,
  directoryForInitScripts,
  firstFolders,
  userArgs,
  isWindows,
}: {
  readonly shell: string;
  readonly kubeconfig: string;
  readonly directoryForInitScripts: string;
  readonly firstFolders: readonly string[];
  readonly userArgs: readonly string[];
  readonly isWindows: boolean;
}): readonly string[] => {
  switch (basename(shell).toLowerCase()) {
    case "powershell.exe":
    case "pwsh.exe":
    case "pwsh": {
      if (!isWindows) {
        return userArgs;
      }

      const folders = shellQuoteByFamily.powershell(`${firstFolders.join(";")};`);

      return shellStartupArgsByFamily.powershell(
        shell,
        `& {$Env:PATH=${folders} + $Env:PATH}`,
        userArgs,
      );
    }
    case "bash":
      return ["--init-file", join(directoryForInitScripts, ".bash_set_path"), ...userArgs];
    case "fish": {
      const quote = shellQuoteByFamily.fish;

      return [
        ...userArgs,
        "--login",
        "--init-command",
        `export PATH=${firstFolders.map(quote).join(":")}:"$PATH"; export KUBECONFIG=${quote(kubeconfig)}`,
      ];
    }
    case "zsh":
      return [...userArgs, "--login"];
    default:
      return userArgs;
  }
};

/** Zsh takes no file of ours but in the place of the user's own, which that one then reads. */
export const getZshVariables = (
  { ZDOTDIR, HOME = "" }: EnvironmentVariables,
  directoryForInitScripts: string,
) => ({
  OLD_ZDOTDIR: ZDOTDIR ?? HOME,
  ZDOTDIR: directoryForInitScripts,
  DISABLE_AUTO_UPDATE: "true",
});
