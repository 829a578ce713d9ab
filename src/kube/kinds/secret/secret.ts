/*
 * Defines the Secret kind, with its tokens and kind check, and a table that turns the built-in
 * secret types into short names. The getters hand out keys and the token as they are stored, so
 * decoding is left to the caller.
 */
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Secret extends KubeObject {
  static readonly kind = "Secret";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/secrets";
  /** Each value in Base64. */
  declare readonly data?: Readonly<Record<string, string>>;
  declare readonly type?: string;
  /**
   * Once this is true, Kubernetes refuses changes to the data, and the secret can only be deleted
   * and made again.
   */
  declare readonly immutable?: boolean;

  /**
   * Gives only the names of the entries, and an empty list for a secret without data.
   */
  getKeys(): readonly string[] {
    return Object.keys(this.data ?? {});
  }

  /** In Base64. */
  getToken(): string | undefined {
    return this.data?.token;
  }
}

export const secretKindBunch = declareNamespacedKind(Secret);
export const secretApiInjectionToken = secretKindBunch.apiInjectionToken;
export const secretStoreInjectionToken = secretKindBunch.storeInjectionToken;
export const secretsInjectionToken = secretKindBunch.consumables.resourcesInjectionToken;
export const isSecret = secretKindBunch.isOfKind;

/**
 * Keyed by the exact `type` of a secret, so "kubernetes.io/tls" gives "TLS", while a custom type
 * has no entry.
 */
const typeNames: Readonly<Record<string, string>> = {
  Opaque: "Opaque",
  "kubernetes.io/service-account-token": "ServiceAccountToken",
  "kubernetes.io/dockercfg": "Dockercfg",
  "kubernetes.io/dockerconfigjson": "DockerConfigJson",
  "kubernetes.io/basic-auth": "BasicAuth",
  "kubernetes.io/ssh-auth": "SSHAuth",
  "kubernetes.io/tls": "TLS",
  "bootstrap.kubernetes.io/token": "BootstrapToken",
};

/** Nothing for a type that is not of Kubernetes itself. */
export const getHumanReadableSecretType = (type: string): string | undefined => typeNames[type];
