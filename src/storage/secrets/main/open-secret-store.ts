import { getInjectable } from "#core/container/injectable.ts";
import { productNameInjectable } from "#core/platform/contracts.ts";
import { openSecretStore } from "#desktop/main/system/secret-store.ts";
import { EncryptionError, openSecretStoreInjectionToken, type SecretStore } from "../contracts.ts";

const withEncryptionError =
  <Input, Output>(message: string, run: (input: Input) => Output) =>
  (input: Input): Output => {
    try {
      return run(input);
    } catch (cause) {
      throw new EncryptionError("failed", message, cause);
    }
  };

export const openSecretStoreInjectable = getInjectable({
  id: "open-secret-store",
  injectionToken: openSecretStoreInjectionToken,
  causesSideEffects: true,
  instantiate: (di) => {
    const productName = di.inject(productNameInjectable);
    let opening: Promise<SecretStore | undefined> | undefined;

    const open = async () => {
      const secrets = await openSecretStore(productName);

      if (!secrets) {
        // The user may unlock the keyring later.
        opening = undefined;

        return undefined;
      }

      return {
        encrypt: withEncryptionError("Encrypting failed", secrets.encrypt),
        decrypt: withEncryptionError("Decrypting failed", secrets.decrypt),
      };
    };

    return () => {
      opening ??= open();

      return opening;
    };
  },
});
