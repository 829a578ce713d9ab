import { make } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  type InstalledExtensionRecord,
  installedExtensionRecordsInjectionToken,
  isTurnedOn,
} from "#extensions/installed/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";

/** The extensions that run under a name, but for the one of `packageJsonPath`. What two of a name bring has the same ids. */
export const findTwinsInjectable = make(
  "find-twins-of-local-extension",
  (di) =>
    async (
      name: string,
      packageJsonPath: string | undefined,
    ): Promise<readonly InstalledExtensionRecord[]> => {
      const records = await combineInstalledExtensionRecords(
        di.injectMany(installedExtensionRecordsInjectionToken),
      );

      return records
        .get()
        .filter(
          (record) =>
            record.name === name && record.id !== `local:${packageJsonPath}` && isTurnedOn(record),
        );
    },
);

/** Makes way for an extension that is about to run. */
export const turnOffTwinsInjectable = make(
  "turn-off-twins-of-local-extension",
  (di) =>
    async (packageJsonPath: string): Promise<void> => {
      const read = await di.inject(readJsonFileInjectable)(packageJsonPath);
      const { name } = Object(read.isOk ? read.value : undefined);

      for (const twin of await di.inject(findTwinsInjectable)(name, packageJsonPath)) {
        await twin.setDisabled?.(true, "settings", { byOstrel: true });
      }
    },
);
