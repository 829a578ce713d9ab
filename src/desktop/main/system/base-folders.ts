import { homedir } from "node:os";
import { isAbsolute, join } from "node:path";

export const homeFolder = (environment: NodeJS.ProcessEnv) => environment.HOME || homedir();

/** The XDG base directories count only when they are absolute. */
const baseFolder = (environment: NodeJS.ProcessEnv, variable: string, usual: string) => {
  const folder = environment[variable];

  return folder && isAbsolute(folder) ? folder : join(homeFolder(environment), usual);
};

/** Where the user's applications on Linux keep their settings. */
export const configFolder = (environment: NodeJS.ProcessEnv) =>
  baseFolder(environment, "XDG_CONFIG_HOME", ".config");

/** Where the user's applications on Linux keep their data. */
export const dataFolder = (environment: NodeJS.ProcessEnv) =>
  baseFolder(environment, "XDG_DATA_HOME", ".local/share");
