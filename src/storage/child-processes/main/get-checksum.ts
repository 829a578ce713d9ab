/*
 * Computes the checksum of a file as hexadecimal text, with SHA-256 unless another algorithm is
 * asked for.
 */
import { createHash } from "node:crypto";
import { implement } from "#core/shared-functions/contracts.ts";
import { createReadStreamInjectionToken } from "#storage/file-system/contracts.ts";
import { getChecksumInjectable } from "../contracts.ts";

export const getChecksumImplementation = implement(getChecksumInjectable, (di) => {
  const createReadStream = di.inject(createReadStreamInjectionToken);

  return async (filePath, algorithm = "sha256") => {
    const hash = createHash(algorithm);

    // Feeds the hash piece by piece, so a large file needn't fit into memory. A failure to read
    // rejects the promise.
    for await (const chunk of createReadStream(filePath)) {
      hash.update(chunk);
    }

    return hash.digest("hex");
  };
});
