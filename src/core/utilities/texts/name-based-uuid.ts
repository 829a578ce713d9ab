import { sha1 } from "@noble/hashes/legacy.js";
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";

/** The UUID, of version 5, that a name has within the namespace that another UUID stands for. */
export const getNameBasedUuid = (name: string, namespace: string): string => {
  const bytes = sha1(
    concatBytes(hexToBytes(namespace.replaceAll("-", "")), utf8ToBytes(name)),
  ).slice(0, 16);

  const [version = 0, variant = 0] = [bytes[6], bytes[8]];
  bytes[6] = (version & 0x0f) | 0x50;
  bytes[8] = (variant & 0x3f) | 0x80;

  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
};
