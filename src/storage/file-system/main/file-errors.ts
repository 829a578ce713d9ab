import type { ErrnoException } from "#core/utilities/errors/errors.ts";

/** An error that is ours, in the form of those of the operating system. */
export const createFileError = (
  code: "EEXIST" | "EISDIR" | "ENOTDIR" | "ENOTSUP" | "ESTALE",
  path: string,
  message: string,
): Error => Object.assign(new Error(message), { code, path });

/** A handler for `catch`, where a missing file is an answer. */
export const unlessMissing = (error: ErrnoException): undefined => {
  if (error.code !== "ENOENT") {
    throw error;
  }
};
