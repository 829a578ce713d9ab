import { readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import {
  extensionDependencyVersionsFileName,
  instructionsFolderSegments,
} from "#extensions/instructions/contracts.ts";

/**
 * The versions of the packages that the Ostrel of this computer serves to extensions, by name. Nothing where there is
 * none.
 */
export const readServedVersions = (): Readonly<Record<string, string>> | undefined => {
  try {
    return JSON.parse(
      readFileSync(
        join(homedir(), ...instructionsFolderSegments, extensionDependencyVersionsFileName),
        "utf8",
      ),
    );
  } catch {
    return undefined;
  }
};
