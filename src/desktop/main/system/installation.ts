import { existsSync, readlinkSync } from "node:fs";
import { basename, dirname, join } from "node:path";

/** The folder that the user has unpacked, with the application in it and what starts every version of it. */
export type Installation = { readonly folder: string; readonly launcher: string };

/** Gives nothing for an application that runs from its sources. */
export const findInstallation = (
  applicationFolder = process.argv[1] ?? "",
): Installation | undefined => {
  const folder = dirname(applicationFolder);
  const launcher = join(folder, "ostrel");

  return basename(applicationFolder) === "application" && existsSync(launcher)
    ? { folder, launcher }
    : undefined;
};

/** Whether another version has taken this one's place since the launcher started this process. */
export const isReplaced = (): boolean =>
  process.platform === "linux" &&
  // The name follows a program that is moved or removed.
  readlinkSync("/proc/self/exe") !== join(process.argv[1] ?? "", "node");

/** The command that starts this application, or whatever version has taken its place by then. */
export const getOwnCommand = (): readonly [string, ...string[]] => {
  const installation = findInstallation();

  return installation
    ? [installation.launcher]
    : [process.execPath, ...process.execArgv, ...process.argv.slice(1, 2)];
};
