import type { FileSystem } from "./contracts.ts";

/** Writes all bytes to an open file, where the last write ended. */
export const writeAll = async (
  fs: FileSystem,
  descriptor: number,
  bytes: Uint8Array,
): Promise<void> => {
  // The system may take a part of them only.
  for (let written = 0; written < bytes.length; ) {
    written += await new Promise<number>((resolve, reject) => {
      fs.write(descriptor, bytes, written, (error, count) =>
        error ? reject(error) : resolve(count),
      );
    });
  }
};
