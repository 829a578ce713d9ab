import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { provide } from "#core/container/injectable.ts";
import {
  getPredictableIdInjectionToken,
  getRandomBytesInjectionToken,
  getRandomIdInjectionToken,
} from "./contracts.ts";

export const getRandomIdInjectable = provide(
  getRandomIdInjectionToken,
  () => () => crypto.randomUUID(),
);

export const getRandomBytesInjectable = provide(
  getRandomBytesInjectionToken,
  () => (count) => crypto.getRandomValues(new Uint8Array(count)),
);

// What users keep about a cluster is kept under such ids: another way to make them would lose it all. The
// platform's own hashes are no help, since windows have them only asynchronously.
export const getPredictableIdInjectable = provide(
  getPredictableIdInjectionToken,
  () =>
    (...parts) =>
      bytesToHex(sha256(utf8ToBytes(JSON.stringify(parts)))).slice(0, 32),
);
