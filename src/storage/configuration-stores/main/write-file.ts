import { getInjectable } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isErrnoException } from "#core/utilities/errors/errors.ts";
import { writeJsonFileSyncInjectable } from "#storage/file-system/contracts.ts";
import { type FileSystem, fsInjectable } from "#storage/file-system/main/contracts.ts";
import type { StoredState } from "../contracts.ts";

/** How systems refuse to put a file in the place of another, such as one that is mounted by itself. */
const refusals: readonly unknown[] = ["EACCES", "EBUSY", "EPERM", "EROFS", "EXDEV"];

const isRefusal = (error: unknown) => isErrnoException(error) && refusals.includes(error.code);

const writeInPlace = (fs: FileSystem, path: string, text: string) => {
  const old = fs.readFileSync(path);

  try {
    fs.writeFileSync(path, text, { flush: true });
  } catch (error) {
    fs.writeFileSync(path, old, { flush: true });
    throw error;
  }
};

/** Writes the content of a configuration file. Whatever happens, the file holds the old one or the new. */
export const writeConfigurationFileInjectable = getInjectable({
  id: "write-configuration-file",
  instantiate: (di) => {
    const fs = di.inject(fsInjectable);
    const writeJsonFile = di.inject(writeJsonFileSyncInjectable);

    return (path: string, content: StoredState): void => {
      const written = writeJsonFile(path, content);

      if (written.isOk) {
        return;
      }

      try {
        if (!isRefusal(written.error) || !fs.existsSync(path)) {
          throw written.error;
        }

        writeInPlace(fs, path, JSON.stringify(content, undefined, 2));
      } catch (error) {
        throw new Error(`Failed to write to ${path}: ${formatUnknownError(error)}`, {
          cause: error,
        });
      }
    };
  },
});
