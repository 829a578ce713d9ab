/** Registries refuse larger manifests themselves. */
const sizeLimit = 16 * 1_024 * 1_024;

/** Anybody can run a registry, and have it answer without an end. */
export const readJson = async (response: Response): Promise<unknown> => {
  const pieces: Uint8Array[] = [];
  let size = 0;

  for await (const piece of response.body ?? []) {
    pieces.push(piece);
    size += piece.length;

    if (size > sizeLimit) {
      throw new Error("The answer of the registry is too large");
    }
  }

  return JSON.parse(Buffer.concat(pieces).toString());
};
