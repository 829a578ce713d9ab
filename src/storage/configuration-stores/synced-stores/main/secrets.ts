/*
 * Opens the user's secret store under the product name, and wraps both of its functions so that
 * what they throw arrives as an EncryptionError. Callers can then tell a refusing keyring from a
 * failing disk.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { productNameInjectable } from "#core/platform/contracts.ts";
import { openSecretStore, type SecretStore } from "#desktop/main/system/secret-store.ts";
import { EncryptionError } from "../contracts.ts";

/**
 * Catches only what is thrown synchronously. The rejection of a returned promise would pass
 * through as it is.
 */
const withEncryptionError =
  <Input, Output>(message: string, run: (input: Input) => Output) =>
  (input: Input): Output => {
    try {
      return run(input);
    } catch (cause) {
      throw new EncryptionError("failed", message, cause);
    }
  };

/** Gives nothing when the user has no keyring, or a locked one. */
export const openSecretStoreInjectable = getInjectable({
  id: "open-secret-store",
  causesSideEffects: true,
  instantiate: (di) => {
    const productName = di.inject(productNameInjectable);

    return async (): Promise<SecretStore | undefined> => {
      const secrets = await openSecretStore(productName);

      return (
        secrets && {
          encrypt: withEncryptionError("Encrypting failed", secrets.encrypt),
          decrypt: withEncryptionError("Decrypting failed", secrets.decrypt),
        }
      );
    };
  },
});
