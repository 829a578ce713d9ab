/*
 * Reads what the two deploying kinds of Flux, Kustomization and HelmRelease, say about their
 * source, their dependencies and what they have brought about. The shared base covers dependencies
 * and revisions, and leaves it to each kind to tell where its source is named. Getters only read
 * spec and status. They fall back to an empty list, another field or undefined, since a document
 * may lack even fields that the types call required.
 */
import { declareFluxKind } from "./declare-flux-kind.ts";
import { FluxObject, type FluxReference } from "./flux-object.ts";

type Dependency = { readonly name: string; readonly namespace?: string };

/**
 * Both revisions are read through an optional status, so an object that no controller has handled
 * yet gives undefined for them.
 */
type DeployerStatus = {
  readonly lastAppliedRevision: string;
  readonly lastAttemptedRevision: string;
};

/** Brings into the cluster what a source holds. */
export abstract class FluxDeployer<
  Spec extends object = object,
  Status extends object = object,
> extends FluxObject<
  Spec & { readonly dependsOn: readonly Dependency[]; readonly targetNamespace: string },
  Status & DeployerStatus
> {
  abstract getSourceRef(): FluxReference | undefined;

  getDependsOn(): readonly Dependency[] {
    return this.spec.dependsOn ?? [];
  }

  getLastAppliedRevision(): string | undefined {
    return this.status?.lastAppliedRevision;
  }

  getLastAttemptedRevision(): string | undefined {
    return this.status?.lastAttemptedRevision;
  }
}

/** An object that a Kustomization has made. */
export type InventoryEntry = {
  readonly namespace: string;
  readonly name: string;
  readonly group: string;
  readonly kind: string;
  readonly version: string;
  readonly apiVersion: string;
};

type KustomizationSpec = {
  readonly path: string;
  readonly prune: boolean;
  readonly sourceRef: FluxReference;
};

type KustomizationStatus = {
  readonly inventory: { readonly entries?: readonly { readonly id: string; readonly v: string }[] };
};

export class Kustomization extends FluxDeployer<KustomizationSpec, KustomizationStatus> {
  static readonly kind = "Kustomization";
  static readonly apiBase = "/apis/kustomize.toolkit.fluxcd.io/v1/kustomizations";

  getPath(): string | undefined {
    return this.spec.path;
  }

  override getSourceRef(): FluxReference | undefined {
    return this.spec.sourceRef;
  }

  getInventory(): readonly InventoryEntry[] {
    const entries = this.status?.inventory?.entries ?? [];

    // An id is made of namespace, name, group and kind, joined by underscores.
    // "shop_web_apps_Deployment" with version "v1" gives the apiVersion "apps/v1". In
    // "_shop__Namespace" namespace and group are empty, so the apiVersion is just "v1". An id with
    // more or fewer than four parts is dropped, as its parts can't be told apart.
    return entries.flatMap(({ id, v: version }) => {
      const parts = id.split("_");
      const [namespace = "", name = "", group = "", kind = ""] = parts;
      const apiVersion = group ? `${group}/${version}` : version;

      return parts.length === 4 ? [{ namespace, name, group, kind, version, apiVersion }] : [];
    });
  }
}

/** A revision of a release, as Helm keeps it. */
type ReleaseRevision = {
  readonly status?: string;
  readonly chartVersion?: string;
  readonly appVersion?: string;
  readonly name?: string;
  readonly namespace?: string;
};

type HelmReleaseSpec = {
  readonly chart: {
    readonly spec?: {
      readonly chart?: string;
      readonly version?: string;
      readonly sourceRef?: FluxReference;
    };
  };
  readonly chartRef: FluxReference;
  readonly releaseName: string;
  readonly storageNamespace: string;
};

export class HelmRelease extends FluxDeployer<
  HelmReleaseSpec,
  { readonly history: readonly ReleaseRevision[] }
> {
  static readonly kind = "HelmRelease";
  static readonly apiBase = "/apis/helm.toolkit.fluxcd.io/v2/helmreleases";

  getChartName(): string | undefined {
    return this.spec.chart?.spec?.chart;
  }

  getChartVersion(): string | undefined {
    return this.spec.chart?.spec?.version;
  }

  override getSourceRef(): FluxReference | undefined {
    // The source named inside the chart template goes first. A release that refers to a chart
    // object instead has no such template, and its chartRef is returned.
    return this.spec.chart?.spec?.sourceRef ?? this.spec.chartRef;
  }

  getHistory(): readonly ReleaseRevision[] {
    return this.status?.history ?? [];
  }

  /** The one that runs, or the latest where none does. */
  getDeployedRevision(): ReleaseRevision | undefined {
    const history = this.getHistory();

    // Takes the first entry as the latest, so this relies on the history being ordered from new to
    // old. An empty history gives undefined.
    return history.find(({ status }) => status === "deployed") ?? history[0];
  }

  getDeployedChartVersion(): string | undefined {
    // Without a revision in the history, or a chart version in it, the applied revision counts,
    // then the attempted one. A release that was only ever tried thus still shows a version.
    return (
      this.getDeployedRevision()?.chartVersion ??
      this.getLastAppliedRevision() ??
      this.getLastAttemptedRevision()
    );
  }

  getReleaseName(): string {
    const { releaseName, targetNamespace } = this.spec;

    // Uses `||`, so that an empty name in the history or the spec is passed over too. Without
    // either, an object "web" with the target namespace "prod" gives "prod-web", and without a
    // target namespace just "web".
    return (
      this.getHistory()[0]?.name ||
      releaseName ||
      [targetNamespace, this.getName()].filter(Boolean).join("-")
    );
  }

  getStorageNamespace(): string | undefined {
    const { storageNamespace, targetNamespace } = this.spec;

    // Uses `??`, unlike the release name: an empty namespace in the history is returned as it is.
    // Only a missing one leads on to the spec and, last, to the object's own namespace.
    return this.getHistory()[0]?.namespace ?? storageNamespace ?? targetNamespace ?? this.getNs();
  }
}

export const kustomizationsKindBunch = declareFluxKind(Kustomization);
export const helmReleasesKindBunch = declareFluxKind(HelmRelease);
