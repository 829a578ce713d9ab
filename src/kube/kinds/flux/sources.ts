/*
 * Reads the kinds that Flux fetches from: Git and Helm repositories, OCI repositories, buckets and
 * artifacts made by others. The base class knows the fetched artifact, which all of them report
 * alike in their status. Subclasses add getters for the parts of the spec that matter to their
 * kind. Nothing is fetched here, and an object whose artifact isn't there yet gives undefined for
 * its revision and time.
 */
import { declareFluxKind } from "./declare-flux-kind.ts";
import { FluxObject, type FluxReference, type SecretReference } from "./flux-object.ts";

type SourceStatus = {
  readonly artifact: { readonly revision?: string; readonly lastUpdateTime?: string };
};

/**
 * A union of what the various kinds have, so a field listed here need not exist on each of them.
 * This is why the base class has no getters for these, and subclasses expose only their own.
 */
type SourceSpec = {
  readonly url: string;
  readonly type: string;
  readonly provider: string;
  readonly region: string;
  readonly insecure: boolean;
  readonly secretRef: SecretReference;
};

/** Where Flux gets from what it deploys. */
export class FluxSource<Spec extends object = object> extends FluxObject<
  Spec & SourceSpec,
  SourceStatus
> {
  getArtifactRevision(): string | undefined {
    return this.status?.artifact?.revision;
  }

  /**
   * The time is that of the artifact's last update, so a check that found nothing new doesn't have
   * to move it.
   */
  getLastFetchedAt(): string | undefined {
    return this.status?.artifact?.lastUpdateTime;
  }
}

type GitReference = {
  readonly branch?: string;
  readonly tag?: string;
  readonly semver?: string;
  readonly name?: string;
  readonly commit?: string;
};

export class GitRepository extends FluxSource<{ readonly ref: GitReference }> {
  static readonly kind = "GitRepository";
  static readonly apiBase = "/apis/source.toolkit.fluxcd.io/v1/gitrepositories";

  getUrl(): string | undefined {
    return this.spec.url;
  }

  getRef(): GitReference | undefined {
    return this.spec.ref;
  }

  getRefDisplay(): string | undefined {
    const { branch, tag, semver, name, commit } = this.getRef() ?? {};

    // Shows one part where several are given: the branch "main" with a commit gives "main". Only
    // missing parts are passed over, an empty string is not. This order is for display and doesn't
    // say which part Flux follows.
    return branch ?? tag ?? semver ?? name ?? commit;
  }
}

export class HelmRepository extends FluxSource {
  static readonly kind = "HelmRepository";
  static readonly apiBase = "/apis/source.toolkit.fluxcd.io/v1/helmrepositories";

  getUrl(): string | undefined {
    return this.spec.url;
  }

  getType(): string {
    // A Helm repository may leave out its type, which then means "default", so callers needn't
    // handle undefined.
    return this.spec.type ?? "default";
  }
}

type OciReference = {
  readonly tag?: string;
  readonly semver?: string;
  readonly digest?: string;
};

export class OCIRepository extends FluxSource<{ readonly ref: OciReference }> {
  static readonly kind = "OCIRepository";
  static readonly apiBase = "/apis/source.toolkit.fluxcd.io/v1/ocirepositories";

  getUrl(): string | undefined {
    return this.spec.url;
  }

  getRef(): OciReference | undefined {
    return this.spec.ref;
  }

  getRefDisplay(): string | undefined {
    const { tag, semver, digest } = this.getRef() ?? {};

    // The tag goes before the range and the digest, so a reference with the tag "v1" and a digest
    // is shown as "v1".
    return tag ?? semver ?? digest;
  }
}

/**
 * Has a bucket name and an endpoint in place of a URL, which is why there is no getter for one.
 */
export class Bucket extends FluxSource<{ readonly bucketName: string; readonly endpoint: string }> {
  static readonly kind = "Bucket";
  static readonly apiBase = "/apis/source.toolkit.fluxcd.io/v1/buckets";

  getBucketName(): string | undefined {
    return this.spec.bucketName;
  }

  getEndpoint(): string | undefined {
    return this.spec.endpoint;
  }

  getProvider(): string | undefined {
    return this.spec.provider;
  }
}

/** Made by others than Flux, for it to deploy. */
export class ExternalArtifact extends FluxSource<{ readonly sourceRef: FluxReference }> {
  static readonly kind = "ExternalArtifact";
  static readonly apiBase = "/apis/source.toolkit.fluxcd.io/v1/externalartifacts";

  /**
   * Refers to the object that the artifact was made from, which may be of a kind that Flux doesn't
   * know.
   */
  getSourceRef(): FluxReference | undefined {
    return this.spec.sourceRef;
  }

  /** Nobody can: it has no such field. */
  override isSuspended(): boolean {
    // Doesn't look at the spec, so a document that carries suspend: true all the same gets false
    // as well.
    return false;
  }
}

/**
 * FluxSource itself is not declared, as it has no kind or path of its own.
 */
export const gitRepositoriesKindBunch = declareFluxKind(GitRepository);
export const helmRepositoriesKindBunch = declareFluxKind(HelmRepository);
export const ociRepositoriesKindBunch = declareFluxKind(OCIRepository);
export const bucketsKindBunch = declareFluxKind(Bucket);
export const externalArtifactsKindBunch = declareFluxKind(ExternalArtifact);
