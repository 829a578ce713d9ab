/*
 * Answers where an application's folders lie, from paths set by the application, the environment
 * and the user's list of personal folders. A lookup takes the path that was set, or else works out
 * the usual one, often by looking up another folder first. Nothing worked out is kept, so a change
 * to one folder shows in those below it at the next lookup.
 */
import { existsSync, readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, isAbsolute, join, resolve } from "node:path";
import { configFolder, homeFolder } from "./base-folders.ts";

export type FolderName =
  | "home"
  | "appData"
  | "userData"
  | "sessionData"
  | "temp"
  | "exe"
  | "module"
  | "desktop"
  | "documents"
  | "downloads"
  | "music"
  | "pictures"
  | "videos"
  | "logs"
  | "crashDumps"
  | "recent"
  | "assets";

type NamedFolders = {
  /** An empty text when the system has no such folder. */
  readonly get: (name: FolderName) => string;
  /** Those that usually lie below the folder move along with it. */
  readonly set: (name: FolderName, path: string) => void;
};

const applicationDataFolder = (environment: NodeJS.ProcessEnv) => {
  switch (process.platform) {
    case "darwin":
      return join(homeFolder(environment), "Library/Application Support");
    case "win32":
      return environment.APPDATA ?? "";
    default:
      return configFolder(environment);
  }
};

/** One of the folders that `xdg-user-dirs` names in the user's language. */
const personalFolder = (environment: NodeJS.ProcessEnv, key: string, usual: string) => {
  const home = homeFolder(environment);
  const list = join(configFolder(environment), "user-dirs.dirs");
  const lines = existsSync(list) ? readFileSync(list, "utf8") : "";
  // The match runs to the last quote on the line, so escaped quotes inside stay part of the path.
  // Then the backslashes go, and a leading $HOME is replaced if a slash or the end follows. The
  // home comes from a function because replace would read a "$&" in a plain text as a pattern.
  const folder = new RegExp(`^\\s*XDG_${key}_DIR\\s*=\\s*"(.*)"`, "m")
    .exec(lines)?.[1]
    ?.replace(/\\(.)/g, "$1")
    .replace(/^\$HOME(?=\/|$)/, () => home);

  // resolve drops a slash at the end: "/home/a/" becomes "/home/a".
  return folder && isAbsolute(folder) ? resolve(folder) : join(home, usual);
};

/** The folders an application asks for by name. */
export const createNamedFolders = (
  applicationName: string,
  environment = process.env,
): NamedFolders => {
  const chosen = new Map<FolderName, string>();

  // These are functions so that each lookup starts afresh: after userData is set to "/mine", logs
  // gives "/mine/logs". They may also use get, which is defined below, as none runs before it
  // exists.
  const usual: Readonly<Record<FolderName, () => string>> = {
    home: () => homeFolder(environment),
    appData: () => applicationDataFolder(environment),
    userData: () => join(get("appData"), applicationName),
    sessionData: () => get("userData"),
    temp: tmpdir,
    exe: () => process.execPath,
    module: () => get("exe"),
    desktop: () => personalFolder(environment, "DESKTOP", "Desktop"),
    documents: () => personalFolder(environment, "DOCUMENTS", "Documents"),
    downloads: () => personalFolder(environment, "DOWNLOAD", "Downloads"),
    music: () => personalFolder(environment, "MUSIC", "Music"),
    pictures: () => personalFolder(environment, "PICTURES", "Pictures"),
    videos: () =>
      personalFolder(environment, "VIDEOS", process.platform === "darwin" ? "Movies" : "Videos"),
    logs: () => join(get("userData"), "logs"),
    crashDumps: () => join(get("userData"), "crash-dumps"),
    recent: () =>
      process.platform === "win32" ? join(get("appData"), "Microsoft/Windows/Recent") : "",
    assets: () => dirname(get("exe")),
  };

  const get = (name: FolderName): string => chosen.get(name) ?? usual[name]();

  return {
    get,
    set: (name, path) => {
      if (!isAbsolute(path)) {
        // Thrown before anything is stored, so a refused path leaves the earlier one in force.
        throw new Error(`The folder "${name}" needs an absolute path, not "${path}"`);
      }

      chosen.set(name, path);
    },
  };
};
