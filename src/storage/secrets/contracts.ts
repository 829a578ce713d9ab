import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { isObject } from "#core/utilities/values/defined.ts";

// How main keeps what nobody else may read: tokens, passwords and keys.

/** Seals texts with a key that only the user's keyring holds. Both throw an `EncryptionError`. */
export type SecretStore = {
  readonly encrypt: (text: string) => Uint8Array;
  readonly decrypt: (bytes: Uint8Array) => string;
};

/** Main's way to the user's keyring. Gives nothing when there is none, or a locked one. */
export const openSecretStoreInjectionToken =
  getServiceInjectionToken<() => Promise<SecretStore | undefined>>("open-secret-store");

/**
 * The first parts of storage keys whose persisted values are secrets. Whoever persists them notices nothing,
 * but main's files hold them encrypted, for as long as the user has a keyring:
 *
 *     export const credentialsAreSecretInjectable = getInjectable({
 *       id: "credentials-are-secret",
 *       injectionToken: secretStorageKeyInjectionToken,
 *       instantiate: () => ["aws-credentials"],
 *     });
 */
export const secretStorageKeyInjectionToken = getInjectionToken2<() => readonly string[]>({
  id: "secret-storage-key",
  cardinality: "zero-or-many",
})();

const encryptionErrorCode = "ELECTRON_SYNC_STORE_ENCRYPTION";

export class EncryptionError extends Error {
  override readonly name = "EncryptionError";
  readonly code = encryptionErrorCode;
  readonly reason: "not-available" | "failed";

  constructor(reason: "not-available" | "failed", message: string, cause?: unknown) {
    super(message, { cause });
    this.reason = reason;
  }
}

export const isEncryptionError = (error: unknown): error is EncryptionError =>
  isObject(error) && "code" in error && error.code === encryptionErrorCode;

/** The user has no keyring, or it is locked. */
export const isEncryptionNotAvailableError = (error: unknown): boolean =>
  isEncryptionError(error) && error.reason === "not-available";
