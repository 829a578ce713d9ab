/*
 * Reads the file of a store, or makes it, and returns its model with a function to save the next
 * ones. Whether the bytes parse as a JSON object decides the way: a plain file is encrypted at
 * once if there is a keyring, another one is decrypted or refused. Saves of an opened file wait
 * for each other in one chain of promises, which closing the application waits for as well.
 */
import { make } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { unwrapResult, withThrownErrors } from "#core/utilities/results/unwrap-result.ts";
import { isObject, noop } from "#core/utilities/values/defined.ts";
import {
  readFileBufferInjectable,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  EncryptionError,
  isEncryptionError,
  openSecretStoreInjectionToken,
  type SecretStore,
} from "#storage/secrets/contracts.ts";
import { retryForAMinute } from "../retry.ts";

/** The model of a file that isn't encrypted. */
export const parsePlain = (bytes: Uint8Array): unknown => {
  // The decoder replaces malformed bytes instead of throwing, so encrypted ones simply fail to
  // parse.
  const content = json.parse(new TextDecoder().decode(bytes));

  return content.isOk && isObject(content.value) ? content.value : undefined;
};

type StoreFile = {
  readonly model: unknown;
  /** Writes a model as a whole, one after the other. */
  readonly save: (model: unknown) => Promise<void>;
};

/** Reads the file of a store, or makes it. */
export const openStoreFileInjectable = make("open-store-file", (di) => {
  const readFile = di.inject(readFileBufferInjectable);
  const writeFile = withThrownErrors(di.inject(writeFileAtomicallyInjectionToken));
  const openSecretStore = di.inject(openSecretStoreInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const involveInGracefulClose = di.inject(involveInGracefulCloseOfApplicationInjectionToken);

  const write = async (path: string, model: unknown, secrets: SecretStore | undefined) => {
    const text = JSON.stringify(model, undefined, 2);
    // Only for the user: it may hold what they sign in with.
    await writeFile(path, secrets ? secrets.encrypt(text) : text, { mode: 0o600 });
  };

  const readIfThere = async (path: string) => {
    const bytes = await readFile(path);

    return !bytes.isOk && bytes.error.code === "ENOENT" ? undefined : unwrapResult(bytes);
  };

  return async (
    path: string,
    defaultModel: unknown,
    preferEncryption: boolean,
  ): Promise<StoreFile> => {
    const bytes = await retryForAMinute(() => readIfThere(path));
    const secrets = preferEncryption ? await openSecretStore() : undefined;
    // The end of the chain. It is replaced with each save, so the graceful close gets a function
    // that reads it late.
    let saving = Promise.resolve();
    involveInGracefulClose(`save(${path})`, () => saving);

    const open = (model: unknown, usedSecrets: SecretStore | undefined): StoreFile => {
      let latest = model;

      const save = (next: unknown): Promise<void> => {
        latest = next;
        const saved = saving.then(() =>
          retryForAMinute(() => write(path, next, usedSecrets), isEncryptionError),
        );
        // The chain itself never rejects, or one failure would block all later saves. If 1 fails
        // while 2 is waiting, 1 is dropped, since 2 is the latest. If the latest fails, it is
        // queued again.
        saving = saved.catch((error) => {
          // Whoever waits is told, but a disk that is full now may have room later.
          if (next === latest && !isEncryptionError(error)) {
            save(next).catch(noop);
          }
        });

        return saved;
      };

      return { model, save };
    };

    const plain = bytes && parsePlain(bytes);

    if (plain) {
      try {
        await (secrets && write(path, plain, secrets));

        return open(plain, secrets);
      } catch (error) {
        // Later saves stay plain too, until the store is opened anew.
        logWarning(`[SYNCED-STORES]: ${path} could not be encrypted and stays as it is`, error);

        return open(plain, undefined);
      }
    }

    // An empty file ends here as well: its buffer is truthy, but holds no JSON.
    if (bytes && !preferEncryption) {
      throw new Error(`Store file ${path} is not valid JSON.`);
    }

    // Must follow the plain case, which works without a keyring.
    if (preferEncryption && !secrets) {
      throw new EncryptionError("not-available", "Encryption is not available");
    }

    // If decrypting fails, opening fails, and the file isn't replaced by the default.
    if (bytes && secrets) {
      return open(JSON.parse(secrets.decrypt(bytes)), secrets);
    }

    await write(path, defaultModel, secrets);

    return open(defaultModel, secrets);
  };
});
