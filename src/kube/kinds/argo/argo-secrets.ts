import { omit, pick } from "es-toolkit";
import { isPlainRecord } from "#kube/api/documents.ts";
import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";

// Argo CD keeps the repositories and clusters that it knows in secrets, and tells them apart by a label.

const typeLabel = "argocd.argoproj.io/secret-type";

export const argoRepositorySecretType = "repository";
export const argoRepositorySecretSelector = `${typeLabel}=${argoRepositorySecretType}`;
export const argoClusterSecretType = "cluster";
export const argoClusterSecretSelector = `${typeLabel}=${argoClusterSecretType}`;

/** All others, such as passwords and tokens, are dropped before anybody could show them. */
const shownKeys = ["name", "project", "server", "type", "url"];

const withoutSecrets = (document: unknown) => {
  if (!isPlainRecord(document)) {
    return document;
  }

  const { data, stringData: _texts, metadata, ...rest } = document;

  return {
    ...rest,
    data: isPlainRecord(data) ? pick(data, shownKeys) : {},
    // kubectl keeps there what was applied.
    metadata: isPlainRecord(metadata) ? omit(metadata, ["annotations"]) : metadata,
  };
};

/** Of an address that a password stands in, the rest. */
const withoutPassword = (address: string | undefined) =>
  address?.replace(/(?<=:\/\/)[^/@]*:[^/@]*@/, "");

class ArgoSecret extends KubeObjectWithHandedOutMethods {
  static readonly kind = "Secret";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/secrets";
  declare readonly data?: Readonly<Record<string, string>>;

  constructor(document: unknown) {
    super(withoutSecrets(document));
  }

  protected read(key: string): string | undefined {
    const value = this.data?.[key];

    return value === undefined
      ? undefined
      : new TextDecoder().decode(
          Uint8Array.from(atob(value), (character) => character.charCodeAt(0)),
        );
  }
}

export class ArgoRepository extends ArgoSecret {
  getUrl(): string | undefined {
    return withoutPassword(this.read("url"));
  }

  getRepoType(): string {
    return this.read("type") ?? "git";
  }

  getRepoName(): string {
    return this.read("name") || this.getName();
  }

  getProject(): string | undefined {
    return this.read("project");
  }
}

export class ArgoCluster extends ArgoSecret {
  getClusterName(): string {
    return this.read("name") || this.getName();
  }

  /** The one that alone may deploy to it, where it is not open to all. */
  getProject(): string | undefined {
    return this.read("project");
  }

  getServer(): string | undefined {
    return this.read("server");
  }
}
