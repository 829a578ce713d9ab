import { make } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { writeJsonFileSyncInjectable } from "#storage/file-system/contracts.ts";
import type { StoredState } from "../contracts.ts";

/** Writes the content of a configuration file. Whatever happens, the file holds the old one or the new. */
export const writeConfigurationFileInjectable = make("write-configuration-file", (di) => {
  const writeJsonFile = di.inject(writeJsonFileSyncInjectable);

  return (path: string, content: StoredState): void => {
    const written = writeJsonFile(path, content);

    if (!written.isOk) {
      throw new Error(`Failed to write to ${path}: ${formatUnknownError(written.error)}`, {
        cause: written.error,
      });
    }
  };
});
