import type { ShellFamily } from "./shells.ts";

type StartupArguments = (
  shellPath: string,
  startupCommand: string,
  extraArguments?: readonly string[],
) => readonly string[];

const runThenBecomeShell = {
  posix: 'eval "$1"; shift; exec "$0" "$@"',
  fish: "eval $argv[1]; exec $argv[2..-1]",
};

/** The arguments with which a shell runs a command and then goes on for the user. */
export const shellStartupArgsByFamily: Readonly<Record<ShellFamily, StartupArguments>> = {
  posix: (shellPath, startupCommand, extraArguments = []) => [
    ...extraArguments,
    "-c",
    runThenBecomeShell.posix,
    shellPath,
    startupCommand,
    ...extraArguments,
  ],

  fish: (shellPath, startupCommand, extraArguments = []) => [
    ...extraArguments,
    "-c",
    runThenBecomeShell.fish,
    startupCommand,
    shellPath,
    ...extraArguments,
  ],

  cmd: (_shellPath, startupCommand, extraArguments = []) => [
    ...extraArguments,
    "/K",
    startupCommand,
  ],

  powershell: (_shellPath, startupCommand, extraArguments = []) => {
    const index = extraArguments.findIndex((argument) => /^-c(ommand)?$/i.test(argument));

    if (index === -1) {
      return [...extraArguments, "-NoExit", "-Command", startupCommand];
    }

    // PowerShell takes all that follows -Command for one text.
    const before = extraArguments.slice(0, index);
    const userCommand = extraArguments.slice(index + 1).join(" ");
    const staysOpen = before.some((argument) => /^-noexit$/i.test(argument));

    return [
      ...before,
      ...(staysOpen ? [] : ["-NoExit"]),
      "-Command",
      userCommand.trim() === "" ? startupCommand : `${userCommand}\n${startupCommand}`,
    ];
  },
};
