import { randomBytes } from "node:crypto";

/** Kubernetes ends names with these. */
const characters = "bcdfghjklmnpqrstvwxz2456789";

export const toNameEnding = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => characters[byte % characters.length]).join("");

export const getRandomNameEnding = (): string => toNameEnding(randomBytes(5));
