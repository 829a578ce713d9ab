import { observable } from "mobx";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type {
  ImageScanResult,
  Scanner,
  Severity,
  Vulnerability,
  VulnerabilityRecord,
} from "#dashboards/registries/contracts.ts";
import { KubeObject, type KubeObjectMetadata } from "#kube/api/kube-object.ts";
import { syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import { getKeysOfImage } from "./image-keys.ts";
import type { ReportedSecret } from "./reports.ts";
import { noFindings, type SeverityCounts } from "./severities.ts";

/**
 * The state of a scan: nothing is known, not yet, not to this user, or there are findings. Only a scanned image can be
 * clean.
 */
export type ScanStatus = "unknown" | "loading" | "unreadable" | "scanning" | "scanned";

export type VulnerabilityState = {
  readonly status: ScanStatus;
  readonly counts: SeverityCounts;
  readonly items: readonly Vulnerability[];
  /** The same as they were reported, for who looks at those of all images. The worst come first. */
  readonly records: readonly Omit<VulnerabilityRecord, "image">[];
  readonly highestSeverity?: Severity | undefined;
  readonly scanDate?: string | undefined;
  readonly scanner?: Scanner | undefined;
  readonly source?: ImageScanResult["source"];
  /** By its tag alone, what was scanned may be an earlier image. */
  readonly imageMatch?: ImageScanResult["imageMatch"];
};

export type ExposedSecretState = {
  readonly status: ScanStatus;
  readonly counts: SeverityCounts;
  readonly items: readonly ReportedSecret[];
};

export const nothingKnown = {
  status: "unknown",
  counts: noFindings,
  items: [],
  records: [],
} as const;

/** A Secret that pods name, in their own namespace. */
type PullSecret = { readonly name: string; readonly namespace: string };

export type OciImageMetadata = KubeObjectMetadata & {
  /** "docker.io/library/nginx", and empty for what is no image reference. */
  readonly fullName: string;
  readonly tag?: string;
  readonly digest?: string;
  /** The path of the image at its registry. */
  readonly registry: string;
  readonly nodeNames: readonly string[];
  /** Those of the nodes: "linux/arm64" */
  readonly platforms: readonly string[];
};

/** An image that pods run. No cluster knows this kind: we make its objects. */
export class OciImage extends KubeObject<{ readonly imagePullSecrets: readonly PullSecret[] }> {
  static readonly kind = "OciImage";
  static readonly kindTitle = "Image";
  static readonly namespaced = true;
  static readonly apiVersion = syntheticApiVersion;
  static readonly apiBase = `/apis/${syntheticApiVersion}/ociimages`;
  declare readonly metadata: OciImageMetadata;
  vulnerabilities: Reactive<VulnerabilityState> = observable.box(nothingKnown, { deep: false });
  exposedSecrets: Reactive<ExposedSecretState> = observable.box(nothingKnown, { deep: false });

  /** Whether a digest is that of another image that pods run. */
  isOtherImage: (digest: string | undefined) => boolean = () => false;

  getKeys(): readonly string[] {
    return this.metadata.fullName ? getKeysOfImage(this.metadata) : [];
  }

  /** As users write it: "nginx" for "docker.io/library/nginx". */
  override getName(): string {
    return this.metadata.fullName.replace(/^docker\.io\/(library\/)?/, "") || this.metadata.uid;
  }

  /** An image belongs to no namespace, though all its pods do. */
  override getNs(): undefined {
    return undefined;
  }

  /** Pods run it, but nothing in the cluster has made it. */
  override getOwnerRefs(): [] {
    return [];
  }

  getNamespaces(): readonly string[] {
    return [...new Set(this.getPods().map(({ namespace }) => namespace))];
  }

  getPods(): readonly { readonly name: string; readonly namespace: string }[] {
    return (this.metadata.ownerReferences ?? []) as never;
  }

  override getSearchFields(): string[] {
    const { uid, tag = "" } = this.metadata;

    return [this.getName(), uid, tag, ...this.getPods().map(({ name }) => name)];
  }
}
