import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  openSecretStoreInjectionToken,
  type SecretStore,
  secretStorageKeyInjectionToken,
} from "#storage/secrets/contracts.ts";
import { describeKey, isPrefixOfStorageKey, type KeyParts } from "../storage-keys.ts";
import { type StoredValue, typeOfSealed } from "./stored-values.ts";

const sealWith = (secrets: SecretStore | undefined, stored: StoredValue): StoredValue => {
  if (!secrets) {
    return stored;
  }

  const { storageKey, ...snapshot } = stored;
  const value = Buffer.from(secrets.encrypt(JSON.stringify(snapshot))).toString("base64");

  return { storageKey, type: typeOfSealed, value };
};

/** Keeps the values of secret keys encrypted in their files, as far as the user has a keyring. */
export const sealedValuesInjectable = make("sealed-values", (di) => {
  const logWarning = di.inject(logWarningInjectionToken);
  const secretKeys = di.injectMany(secretStorageKeyInjectionToken);
  let secrets: SecretStore | undefined;

  const isSecret = (storageKey: KeyParts) =>
    secretKeys.some((prefix) => isPrefixOfStorageKey(storageKey, prefix));

  const openSecrets = async () => {
    secrets = await di.inject(openSecretStoreInjectionToken)();

    return secrets;
  };

  if (secretKeys.length > 0) {
    // Known by the time when a value is to be written that can't wait.
    void openSecrets();
  }

  return {
    isSecret,

    /** What is to be written to the file of a value. */
    seal: async (stored: StoredValue): Promise<StoredValue> =>
      isSecret(stored.storageKey) ? sealWith(await openSecrets(), stored) : stored,

    /** The same for who can't wait. */
    sealNow: (stored: StoredValue): StoredValue =>
      isSecret(stored.storageKey) ? sealWith(secrets, stored) : stored,

    /** Gives nothing for what can't be read: the keyring is locked, or another one. */
    unseal: async ({ storageKey, value }: StoredValue): Promise<StoredValue | undefined> => {
      try {
        const text = (await openSecrets())?.decrypt(Buffer.from(String(value), "base64"));

        return text === undefined ? undefined : { storageKey, ...JSON.parse(text) };
      } catch (error) {
        logWarning(`[PERSISTED-STATE]: Could not decrypt ${describeKey(storageKey)}`, error);

        return undefined;
      }
    },

    hasKeyring: async () => Boolean(await openSecrets()),
  };
});
