/*
 * Collects the migrations registered under a token and gives one function for each version text,
 * which runs all migrations of that version on a file. Sorting comes before grouping, so the
 * groups are formed from the lowest version up.
 */
import { groupBy } from "es-toolkit";
import { compare, minVersion, validRange } from "semver";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  type ConfigurationFileModel,
  type MigrationToken,
  persistentStorageMigrationsInjectable,
} from "./contracts.ts";

/** The version of a file that no version has marked. */
export const noVersion = "0.0.0";

/** The version itself, or the lowest one of a range. */
export const getLowestVersion = (version: string): string =>
  (validRange(version) && minVersion(version)?.version) || noVersion;

export const persistentStorageMigrations = getInjectable({
  id: "persistent-storage-migrations",
  injectionToken: persistentStorageMigrationsInjectable,
  lifecycle: getKeyedSingletonLifecycle<MigrationToken>(),
  instantiate: async (di, token: MigrationToken) => {
    const logInfo = di.inject(logInfoInjectionToken);
    const migrations = await Promise.all(di.injectMany(token));
    // The range ">=2.0.0 <3" counts as 2.0.0, and a text that is no range as 0.0.0, so it comes
    // first. Equal ones keep their order, as the sort is stable.
    const inOrder = migrations.toSorted((left, right) =>
      compare(getLowestVersion(left.version), getLowestVersion(right.version)),
    );

    const runAll =
      (version: string, sameVersion: typeof migrations) => (file: ConfigurationFileModel) => {
        logInfo(`Running ${version} migration for ${file.path}`);

        for (const { run } of sameVersion) {
          run(file);
        }
      };

    // Groups go by the text: "2.0.0" and ">=2.0.0" sort as equal but get an entry each.
    return Object.fromEntries(
      Object.entries(groupBy(inOrder, ({ version }) => version)).map(([version, sameVersion]) => [
        version,
        runAll(version, sameVersion),
      ]),
    );
  },
});
