import { getSharedFunction } from "#core/shared-functions/contracts.ts";

/** Says why a program of the user's computer, given by its path or its name, can't be a shell: nothing if it can. */
export const findObstacleToShellInjectable =
  getSharedFunction<(command: string) => Promise<string | undefined>>("find-obstacle-to-shell");
