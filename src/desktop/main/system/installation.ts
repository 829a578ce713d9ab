import { existsSync } from "node:fs";
import { basename, dirname, join } from "node:path";

/** The folder that the user has unpacked, with the application in it and what starts every version of it. */
export type Installation = { readonly folder: string; readonly launcher: string };

/** Gives nothing for an application that runs from its sources. */
export const findInstallation = (applicationFolder: string): Installation | undefined => {
  const folder = dirname(applicationFolder);
  const launcher = join(folder, "ostrel");

  return basename(applicationFolder) === "application" && existsSync(launcher)
    ? { folder, launcher }
    : undefined;
};
