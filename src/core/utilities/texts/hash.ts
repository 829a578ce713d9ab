/**
 * A number of 32 bits for a text, by the FNV-1a function. It is no secret, and two texts may have the same.
 * What users keep is found by such hashes: another function would lose it.
 */
export const hashText = (text: string): number => {
  let hash = 2_166_136_261;

  for (const byte of encoder.encode(text)) {
    hash = Math.imul(hash ^ byte, 16_777_619);
  }

  return hash >>> 0;
};

const encoder = new TextEncoder();
