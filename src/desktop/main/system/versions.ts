import { closeSync, openSync, renameSync, rmSync } from "node:fs";
import { readFile, rm } from "node:fs/promises";
import { join } from "node:path";

// An installation holds the version that runs in "application", for a time one before or after it, and what
// starts them all: `programs/launcher/ostrel`.

const readManifestVersion = async (path: string): Promise<string | undefined> => {
  const content = await readFile(path, "utf8").catch(() => "{}");

  return JSON.parse(content).version;
};

export const readVersionIn = (application: string) =>
  readManifestVersion(join(application, "package.json"));

/** The version that didn't reach its window, so that the one before it is back. */
export const readReturnedFrom = (installation: string) =>
  readManifestVersion(join(installation, "returned-from.json"));

/**
 * Lets the version that lies ready take the place of this one, as the last thing that a process does. Whatever
 * moment it is cut off at, the launcher finds a whole application.
 */
export const takePlace = (installation: string): void => {
  const at = (name: string) => join(installation, name);
  rmSync(at("previous"), { recursive: true, force: true });
  // From now on the launcher counts the starts.
  closeSync(openSync(at("trial"), "w"));
  renameSync(at("application"), at("previous"));
  renameSync(at("next"), at("application"));
};

/** A version that has reached its window stays. */
export const keepPlace = async (installation: string): Promise<void> => {
  for (const name of ["trial", "previous"]) {
    await rm(join(installation, name), { recursive: true, force: true });
  }
};

/**
 * Does at the start what a process that was killed could not do at its end. Tells whether a newer version has
 * taken this one's place.
 */
export const catchUpWithUpdate = async (installation: string): Promise<boolean> => {
  try {
    const next = await readVersionIn(join(installation, "next"));
    const own = await readVersionIn(join(installation, "application"));

    if (!next || !own || next === (await readReturnedFrom(installation))) {
      return false;
    }

    // Few starts need it.
    const { default: lte } = await import("semver/functions/lte.js");

    if (lte(next, own)) {
      return false;
    }

    takePlace(installation);

    return true;
  } catch (error) {
    // The user can go on with the version that he has.
    console.error("The newer version of Ostrel could not be installed.", error);

    return false;
  }
};
