/*
 * Reads a configuration file synchronously and tells three outcomes apart: a plain object is
 * returned, a missing file counts as empty, and the rest throws. The class of the error says
 * whether the content is at fault or the reading.
 */
import { isPlainObject } from "es-toolkit";
import { make } from "#core/container/injectable.ts";
import { isErrnoException } from "#core/utilities/errors/errors.ts";
import { readJsonFileSyncInjectable } from "#storage/file-system/contracts.ts";
import type { StoredState } from "./contracts.ts";

/** The file can be read, but makes no sense. */
export class DamagedFileError extends Error {}

/** Reads a configuration file. One that is missing is empty. */
export const readContentInjectable = make("read-content-of-configuration-file", (di) => {
  const readJsonFile = di.inject(readJsonFileSyncInjectable);

  return (path: string): StoredState => {
    const content = readJsonFile(path);

    if (content.isOk && isPlainObject(content.value)) {
      return content.value;
    }

    if (!content.isOk && isErrnoException(content.error) && content.error.code === "ENOENT") {
      return {};
    }

    // A file with `[1]` parses but is damaged all the same. A denied permission says nothing about
    // the content, so it gives a plain Error.
    const isDamaged = content.isOk || content.error instanceof SyntaxError;
    const cause = content.isOk ? new Error("It holds no JSON object") : content.error;

    throw new (isDamaged ? DamagedFileError : Error)(`Failed to read ${path}`, { cause });
  };
});
