import { readFile } from "node:fs/promises";
import { parsePlain } from "./store-file.ts";

/** Whether there is a file that only the secret store can read. */
export const encryptedModelExists = async (path: string): Promise<boolean> => {
  try {
    return !parsePlain(await readFile(path));
  } catch {
    return false;
  }
};
