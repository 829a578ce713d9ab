/*
 * Reads the report on a Flux installation: its version, that of its operator, the platform and the
 * components. Missing parts of the spec give undefined or an empty list.
 */
import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";
import { declareFluxKind } from "./declare-flux-kind.ts";

type Component = {
  readonly name: string;
  readonly image?: string;
  readonly ready?: boolean;
  readonly status?: string;
};

type FluxReportSpec = {
  readonly distribution: { readonly version?: string };
  readonly operator: { readonly version?: string; readonly platform?: string };
  readonly cluster: { readonly platform?: string };
  readonly components: readonly Component[];
};

/** What the Flux Operator, where there is one, says of Flux itself. */
export class FluxReport extends KubeObjectWithHandedOutMethods<FluxReportSpec> {
  static readonly kind = "FluxReport";
  /**
   * Stated here because the class doesn't extend FluxObject, which would bring it along with
   * conditions and suspension.
   */
  static readonly namespaced = true;
  static readonly apiBase = "/apis/fluxcd.controlplane.io/v1/fluxreports";

  getDistributionVersion(): string | undefined {
    return this.spec.distribution?.version;
  }

  getOperatorVersion(): string | undefined {
    return this.spec.operator?.version;
  }

  getPlatform(): string | undefined {
    // What the operator says of the platform goes before what is said of the cluster.
    return this.spec.operator?.platform ?? this.spec.cluster?.platform;
  }

  getComponents(): readonly Component[] {
    return this.spec.components ?? [];
  }
}

export const fluxReportsKindBunch = declareFluxKind(FluxReport);
