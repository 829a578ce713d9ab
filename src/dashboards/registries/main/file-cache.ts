/*
 * Looks for a value in a folder of files, and fetches and stores it only on a miss. The file is
 * named by the SHA-256 of the reference in hex, 64 characters whatever the reference holds. A file
 * that is missing or holds no valid JSON counts as a miss and is written anew.
 */
import { createHash } from "node:crypto";
import { join } from "node:path";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import type { FileResult } from "#storage/file-system/contracts.ts";

export type FileCacheDependencies = {
  readonly readFileAtomically: (path: string) => Promise<FileResult<string>>;
  readonly writeFileAtomically: (path: string, content: string) => Promise<FileResult>;
};

/**
 * Keeps what belongs to a digest, which never changes. References come from the cluster, so they are no names
 * for files.
 */
export const readThroughFileCache = async <Value>(
  reference: string,
  folder: string,
  fetchValue: () => Promise<Value | undefined>,
  { readFileAtomically, writeFileAtomically }: FileCacheDependencies,
): Promise<Value | undefined> => {
  const path = join(folder, createHash("sha256").update(reference).digest("hex"));
  const stored = await readFileAtomically(path);
  const known = stored.isOk && unwrapResultOrUndefined(json.parse(stored.value));

  if (known) {
    return known as Value;
  }

  const value = await fetchValue();

  // Undefined is not stored, so what a registry lacks today is asked for again next time.
  if (value !== undefined) {
    await writeFileAtomically(path, JSON.stringify(value));
  }

  return value;
};
