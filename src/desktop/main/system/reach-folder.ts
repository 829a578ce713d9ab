import { closeSync, openSync } from "node:fs";

/**
 * A short path to a folder, for the sockets in it: theirs end at 107 bytes. Linux reaches a folder through its open
 * file, however deep it lies. The path holds until the resources are disposed of.
 */
export const reachFolder = (folder: string, resources: DisposableStack): string => {
  if (process.platform !== "linux") {
    return folder;
  }

  const file = openSync(folder, "r");
  resources.defer(() => closeSync(file));

  return `/proc/self/fd/${file}`;
};
