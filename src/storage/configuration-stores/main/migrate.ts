/*
 * Runs the due migrations one after another, each on a file model of its own that writes nowhere.
 * A result is taken over, together with its version, only when the migration hasn't thrown, and
 * the next one starts from it. The caller gets the content back and decides what to do about a
 * failure.
 */
import { cloneDeep } from "es-toolkit";
import { get, set } from "es-toolkit/compat";
import { gt, lte, satisfies, valid } from "semver";
import { isString } from "#core/utilities/values/guards.ts";
import type { PersistentStorageMigrations, StoredState } from "../contracts.ts";
import { createFileModel } from "../file-model.ts";
import { getLowestVersion, noVersion } from "../migrations.ts";

const versionPath = ["__internal__", "migrations", "version"];

/**
 * `set` changes its argument, hence the copy.
 */
const withVersion = (content: StoredState, version: string): StoredState =>
  set(cloneDeep(content), versionPath, version);

const isDue = (version: string, stored: string, project: string) => {
  if (valid(version)) {
    return gt(version, stored) && lte(version, project);
  }

  // Without `includePrerelease`, a project version such as 2026.11.9-latest would not satisfy
  // ">=5.0.0".
  const isWithin = (other: string) => satisfies(other, version, { includePrerelease: true });

  // A range is due only on entering it, so it doesn't run again at each later version inside.
  return isWithin(project) && (stored === noVersion || !isWithin(stored));
};

/**
 * Brings the content of a file up to the project's version. After a failure it is as the last migration
 * that succeeded has left it, and so is its version.
 */
export const migrate = (
  content: StoredState,
  options: {
    readonly path: string;
    readonly migrations: PersistentStorageMigrations;
    readonly projectVersion: string;
    readonly accessPropertiesByDotNotation?: boolean | undefined;
  },
): { readonly content: StoredState; readonly failure?: Error } => {
  const { migrations, projectVersion } = options;
  const recorded = get(content, versionPath);
  const stored = isString(recorded) ? getLowestVersion(recorded) : noVersion;
  let migrated = content;

  for (const [version, run] of Object.entries(migrations)) {
    if (isDue(version, stored, projectVersion)) {
      // Nothing half-migrated may reach the file.
      const file = createFileModel({ ...options, content: migrated, write: () => {} });

      try {
        run(file);
      } catch (cause) {
        const message =
          "Something went wrong during the migration! Changes applied to the store until this failed migration will be restored.";

        return { content: migrated, failure: new Error(message, { cause }) };
      }

      // Recorded after each success, so that a later failure leaves the failed migration due at
      // the next opening.
      migrated = withVersion(file.store, version);
    }
  }

  return { content: withVersion(migrated, projectVersion) };
};
