import { randomBytes } from "node:crypto";
import type { Store } from "./store.ts";

/** Kubernetes ends names with these. */
const characters = "bcdfghjklmnpqrstvwxz2456789";

export const toNameEnding = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => characters[byte % characters.length]).join("");

/** A name that begins so and is free. Among thousands of pods, two would now and then get the same. */
export const generateName = (
  store: Store,
  collection: string,
  namespace: string | undefined,
  beginning: string,
): string => {
  const name = `${beginning}${toNameEnding(randomBytes(5))}`;

  return store.get(collection, namespace, name)
    ? generateName(store, collection, namespace, beginning)
    : name;
};
