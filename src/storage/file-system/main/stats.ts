/*
 * Turns Node's stats into a plain object: the methods that tell the kind are asked once and become
 * one name, while the numbers are copied as they come, as number or as bigint.
 */
import type { BigIntStats, Stats } from "node:fs";
import type { FileKind, FileStats } from "../contracts.ts";

const kindOf = (stats: Stats | BigIntStats): FileKind => {
  const kinds = [
    ["file", stats.isFile()],
    ["directory", stats.isDirectory()],
    ["symbolic link", stats.isSymbolicLink()],
    ["pipe", stats.isFIFO()],
    ["socket", stats.isSocket()],
    ["block device", stats.isBlockDevice()],
    ["character device", stats.isCharacterDevice()],
  ] as const;

  // The checks exclude each other, so their order doesn't matter. Where none holds, the kind is
  // "unknown".
  return kinds.find(([, isIt]) => isIt)?.[0] ?? "unknown";
};

/** The stats as plain data, which can cross to windows. */
export const toFileStats = <Integer extends number | bigint>(
  stats: (Stats | BigIntStats) &
    Pick<FileStats<Integer>, "dev" | "ino" | "mode" | "size" | "mtimeMs" | "ctimeMs">,
): FileStats<Integer> => ({
  kind: kindOf(stats),
  dev: stats.dev,
  ino: stats.ino,
  mode: stats.mode,
  size: stats.size,
  atime: stats.atime,
  mtime: stats.mtime,
  mtimeMs: stats.mtimeMs,
  ctimeMs: stats.ctimeMs,
});
