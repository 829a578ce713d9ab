import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";

// Argo CD keeps the repositories and clusters that it knows in secrets, and tells them apart by a label.

const typeLabel = "argocd.argoproj.io/secret-type";

export const argoRepositorySecretType = "repository";
export const argoRepositorySecretSelector = `${typeLabel}=${argoRepositorySecretType}`;
export const argoClusterSecretType = "cluster";
export const argoClusterSecretSelector = `${typeLabel}=${argoClusterSecretType}`;

class ArgoSecret extends KubeObjectWithHandedOutMethods {
  static readonly kind = "Secret";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/secrets";
  declare readonly data?: Readonly<Record<string, string>>;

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
    return this.read("url");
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

  getServer(): string | undefined {
    return this.read("server");
  }
}
