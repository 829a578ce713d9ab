/*
 * Declares two indexes that lead from a service account to secrets: those it lists and those it
 * pulls images with. Both share one lookup over the account and secret stores and differ only in
 * the id and in the getter that yields the references.
 */
import { isDefined } from "#core/utilities/values/defined.ts";
import { secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import { declareIndex } from "../declare-index.ts";
import { type ServiceAccount, serviceAccountStoreInjectionToken } from "./service-account.ts";

/** By the account's name and namespace, the secrets that it refers to and that are there. */
const declareSecrets = (
  id: string,
  getReferences: (account: ServiceAccount) => readonly { readonly name?: string }[],
) =>
  declareIndex({
    id,
    names: ["name", "namespace"],
    stores: [serviceAccountStoreInjectionToken, secretStoreInjectionToken],
    // The two stores arrive in the order in which `stores` lists them.
    find: ([accounts, secrets], { name, namespace }) => {
      const account = accounts.getByName(name, namespace);

      // An unknown account gives an empty list. References are looked up in the account's own
      // namespace, and those without a match are dropped: for "a" and "b" with only "b" in the
      // store, the result holds just "b".
      return (account ? getReferences(account) : [])
        .map((reference) => secrets.getByName(reference.name ?? "", namespace))
        .filter(isDefined);
    },
  });

export const secretsByServiceAccount = declareSecrets("secrets-by-service-account", (account) =>
  account.getSecrets(),
);
export const secretsByServiceAccountInjectionToken = secretsByServiceAccount.injectionToken;
export const secretsByServiceAccountForInjectionToken = secretsByServiceAccount.forInjectionToken;

export const imagePullSecretsByServiceAccount = declareSecrets(
  "image-pull-secrets-by-service-account",
  (account) => account.getImagePullSecrets(),
);
export const imagePullSecretsByServiceAccountInjectionToken =
  imagePullSecretsByServiceAccount.injectionToken;
export const imagePullSecretsByServiceAccountForInjectionToken =
  imagePullSecretsByServiceAccount.forInjectionToken;
