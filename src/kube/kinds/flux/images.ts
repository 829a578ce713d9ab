/*
 * Reads the three kinds by which Flux keeps images up to date: a repository scans the tags, a
 * policy picks one of them, and an automation writes the choice back to a source. They refer to
 * each other by name only, and nothing here resolves these references. Settings come from the spec
 * and results from the status, so results are undefined or empty until a controller has reported
 * them.
 */
import { declareFluxKind } from "./declare-flux-kind.ts";
import { FluxObject, type FluxReference, type SecretReference } from "./flux-object.ts";

type ImageRepositorySpec = {
  readonly image: string;
  readonly provider: string;
  readonly secretRef: SecretReference;
};

/**
 * All fields are optional, and the whole result is missing before the first scan. Getters
 * therefore check both the status and the result.
 */
type ScanResult = {
  readonly tagCount?: number;
  readonly latestTags?: readonly string[];
  readonly scanTime?: string;
};

/** Knows the tags of an image. */
export class ImageRepository extends FluxObject<
  ImageRepositorySpec,
  { readonly lastScanResult: ScanResult }
> {
  static readonly kind = "ImageRepository";
  static readonly apiBase = "/apis/image.toolkit.fluxcd.io/v1/imagerepositories";

  getImage(): string | undefined {
    return this.spec.image;
  }

  getProvider(): string | undefined {
    return this.spec.provider;
  }

  getTagCount(): number | undefined {
    return this.status?.lastScanResult?.tagCount;
  }

  /**
   * An empty list may mean that no tags were found or that there was no scan yet. The scan time
   * tells these apart.
   */
  getLatestTags(): readonly string[] {
    return this.status?.lastScanResult?.latestTags ?? [];
  }

  getLastScanTime(): string | undefined {
    return this.status?.lastScanResult?.scanTime;
  }

  getSecretRefName(): string | undefined {
    return this.spec.secretRef?.name;
  }
}

type ImagePolicySpec = {
  /**
   * The reference has no kind, as it can only mean an ImageRepository.
   */
  readonly imageRepositoryRef: Omit<FluxReference, "kind">;
  /**
   * A policy is expected to have one of the three. Where there are more, the description goes by
   * the order in which they stand here.
   */
  readonly policy: {
    readonly semver?: { readonly range?: string };
    readonly numerical?: { readonly order?: string };
    readonly alphabetical?: { readonly order?: string };
  };
  readonly filterTags: { readonly pattern?: string };
};

type ImagePolicyStatus = {
  readonly latestRef: { readonly name: string; readonly tag: string };
  /** Where older versions have it. */
  readonly latestImage: string;
};

/** Picks one of the tags of an image. */
export class ImagePolicy extends FluxObject<ImagePolicySpec, ImagePolicyStatus> {
  static readonly kind = "ImagePolicy";
  static readonly apiBase = "/apis/image.toolkit.fluxcd.io/v1/imagepolicies";

  getImageRepositoryRef(): ImagePolicySpec["imageRepositoryRef"] | undefined {
    return this.spec.imageRepositoryRef;
  }

  getPolicyDescription(): string {
    // The fallback lets the description be an empty string where the spec has no policy.
    const { semver, numerical, alphabetical } = this.spec.policy ?? {};

    // Tests for the object and not for its range, so a semver policy without a range is still
    // described as one. The range "1.x" gives "semver: 1.x".
    if (semver) {
      return `semver: ${semver.range ?? ""}`;
    }

    if (numerical) {
      // Drops a missing order before joining: "numerical" alone, or "numerical asc" with the order
      // "asc".
      return ["numerical", numerical.order].filter(Boolean).join(" ");
    }

    return alphabetical ? ["alphabetical", alphabetical.order].filter(Boolean).join(" ") : "";
  }

  getFilterPattern(): string | undefined {
    return this.spec.filterTags?.pattern;
  }

  getLatestImage(): string | undefined {
    const { latestRef, latestImage } = this.status ?? {};

    // A reference with the name "app" and the tag "1.2" gives "app:1.2". Only without a reference
    // is the ready-made string of older versions used, and without both the result is undefined.
    return latestRef ? `${latestRef.name}:${latestRef.tag}` : latestImage;
  }
}

type ImageUpdateAutomationSpec = {
  readonly sourceRef: FluxReference;
  readonly update: { readonly strategy?: string; readonly path?: string };
};

/**
 * A run need not push anything, so the time of the last run and that of the last push are kept
 * apart and may differ.
 */
type ImageUpdateAutomationStatus = {
  readonly lastAutomationRunTime: string;
  readonly lastPushCommit: string;
  readonly lastPushTime: string;
};

/** Writes the tags that policies pick into a repository. */
export class ImageUpdateAutomation extends FluxObject<
  ImageUpdateAutomationSpec,
  ImageUpdateAutomationStatus
> {
  static readonly kind = "ImageUpdateAutomation";
  static readonly apiBase = "/apis/image.toolkit.fluxcd.io/v1/imageupdateautomations";

  /**
   * Names the source by kind, since it may be of more than one, unlike the reference of a policy.
   */
  getSourceRef(): FluxReference | undefined {
    return this.spec.sourceRef;
  }

  getUpdateStrategy(): string | undefined {
    return this.spec.update?.strategy;
  }

  getUpdatePath(): string | undefined {
    return this.spec.update?.path;
  }

  getLastRunTime(): string | undefined {
    return this.status?.lastAutomationRunTime;
  }

  getLastPushCommit(): string | undefined {
    return this.status?.lastPushCommit;
  }

  getLastPushTime(): string | undefined {
    return this.status?.lastPushTime;
  }
}

/**
 * Each class is declared once, and the exports are what the feature picks up from this module. A
 * class without such a line would not be registered.
 */
export const imageRepositoriesKindBunch = declareFluxKind(ImageRepository);
export const imagePoliciesKindBunch = declareFluxKind(ImagePolicy);
export const imageUpdateAutomationsKindBunch = declareFluxKind(ImageUpdateAutomation);
