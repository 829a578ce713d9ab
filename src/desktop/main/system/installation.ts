import { existsSync, readFileSync } from "node:fs";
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

/** The version at the place that this process was started from. Gives nothing in the middle of an update. */
export const readVersionLyingThere = (
  applicationFolder = process.argv[1] ?? "",
): string | undefined => {
  try {
    return JSON.parse(readFileSync(join(applicationFolder, "package.json"), "utf8")).version;
  } catch {
    return undefined;
  }
};

/** The command that starts this application, or whatever version has taken its place by then. */
export const getOwnCommand = (): readonly [string, ...string[]] => {
  const installation = findInstallation();

  return installation
    ? [installation.launcher]
    : [process.execPath, ...process.execArgv, ...process.argv.slice(1, 2)];
};
