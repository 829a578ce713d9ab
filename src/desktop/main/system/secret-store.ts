import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { readKeyringKey } from "./keyring.ts";

export type SecretStore = {
  readonly encrypt: (text: string) => Uint8Array;
  /** Throws when the bytes were changed or sealed with another key. */
  readonly decrypt: (bytes: Uint8Array) => string;
};

const cipher = "aes-256-gcm";
const nonceLength = 12;
const tagLength = 16;

const createSecretStore = (key: Uint8Array): SecretStore => ({
  encrypt: (text) => {
    const nonce = randomBytes(nonceLength);
    const sealing = createCipheriv(cipher, key, nonce);
    const sealed = [sealing.update(text, "utf8"), sealing.final()];

    return Buffer.concat([nonce, sealing.getAuthTag(), ...sealed]);
  },
  decrypt: (bytes) => {
    const textStart = nonceLength + tagLength;
    const opening = createDecipheriv(cipher, key, bytes.subarray(0, nonceLength), {
      authTagLength: tagLength,
    });
    opening.setAuthTag(bytes.subarray(nonceLength, textStart));

    return Buffer.concat([opening.update(bytes.subarray(textStart)), opening.final()]).toString();
  },
});

/** Seals texts with a key that only the user's keyring holds. Undefined when there is no open keyring. */
export const openSecretStore = async (
  applicationName: string,
  environment = process.env,
): Promise<SecretStore | undefined> => {
  const key = await readKeyringKey(applicationName, environment);

  return key && createSecretStore(key);
};
