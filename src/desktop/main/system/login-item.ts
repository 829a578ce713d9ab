import { rm } from "node:fs/promises";
import { join } from "node:path";
import { configFolder } from "./base-folders.ts";
import { type DesktopApplication, writeDesktopEntry } from "./desktop-entry.ts";

/** Starts the application at login, or no longer. Answers whether this system can do it. */
export const setLoginItem = async (
  application: DesktopApplication,
  startsAtLogin: boolean,
  environment = process.env,
): Promise<boolean> => {
  if (process.platform !== "linux") {
    return false;
  }

  const folder = join(configFolder(environment), "autostart");

  if (startsAtLogin) {
    await writeDesktopEntry(folder, application);
  } else {
    await rm(join(folder, `${application.id}.desktop`), { force: true });
  }

  return true;
};
