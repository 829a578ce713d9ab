/*
 * Finds out why a program couldn't start, before anything is spawned. The folder is checked first,
 * then the places where the command may be, and the first executable file ends the search without
 * an obstacle. The check for shells is the same one, with the user's home folder and the current
 * environment.
 */
import { constants } from "node:fs";
import { access, stat } from "node:fs/promises";
import { homedir } from "node:os";
import { delimiter, join, resolve } from "node:path";
import { getInjectable } from "#core/container/injectable.ts";
import {
  environmentVariablesInjectionToken,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { findObstacleToShellInjectable } from "../contracts.ts";
import { findObstacleInjectionToken } from "./contracts.ts";

const isExecutable = async (path: string): Promise<boolean> => {
  try {
    await access(path, constants.X_OK);

    // Folders can have the executable bit too, so the permission alone isn't enough.
    return (await stat(path)).isFile();
  } catch {
    return false;
  }
};

export const findObstacleInjectable = getInjectable({
  id: "find-obstacle-for-pseudo-terminal",
  injectionToken: findObstacleInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const isWindows = di.inject(isWindowsInjectionToken);

    return async ({ command, cwd, env }) => {
      // A folder that is missing or can't be looked at becomes undefined and gets the same answer
      // as a path that is a file.
      const folder = await stat(cwd).catch(() => undefined);

      if (!folder?.isDirectory()) {
        return `There is no folder "${cwd}"`;
      }

      // There, the system adds endings to names, and says itself what is missing.
      if (isWindows) {
        return undefined;
      }

      // With a slash, "./tool" in "/srv" is just "/srv/tool". Without one, "sh" with the PATH
      // "/usr/bin:/bin" is looked for as "/usr/bin/sh", then as "/bin/sh". An empty entry of PATH
      // means `cwd`.
      const candidates = command.includes("/")
        ? [resolve(cwd, command)]
        : (env.PATH ?? "").split(delimiter).map((each) => join(resolve(cwd, each), command));

      for (const candidate of candidates) {
        if (await isExecutable(candidate)) {
          return undefined;
        }
      }

      return `There is no program "${command}"`;
    };
  },
});

export const findObstacleToShellImplementation = implement(findObstacleToShellInjectable, (di) => {
  const findObstacle = di.inject(findObstacleInjectionToken);
  const environment = di.inject(environmentVariablesInjectionToken);

  return (command) => findObstacle({ command, cwd: homedir(), env: environment.get() });
});
