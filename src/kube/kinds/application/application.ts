import type { IComputedValue } from "mobx";
import {
  getDefaultSearchFields,
  KubeObject,
  type KubeObjectMetadata,
} from "#kube/api/kube-object.ts";
import { syntheticApiVersion } from "#kube/api/synthetic-objects.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { Workload } from "#kube/kinds/workload/workload.ts";

export type ApplicationStatus = "Failed" | "Evicted" | "Pending" | "Running";

/** What the recommended labels of Kubernetes tell of an application, each where its workloads have it. */
type ApplicationMetadata = KubeObjectMetadata & {
  readonly application?: string;
  readonly instance?: string;
  readonly managedBy?: string;
  readonly version?: string;
  readonly partOf?: string;
};

type ApplicationSpec = {
  readonly workloads: readonly Workload[];
  readonly pods: IComputedValue<readonly Pod[]>;
};

/** Workloads that belong together by their labels. No cluster knows this kind: we make its objects. */
export class Application extends KubeObject<ApplicationSpec> {
  static readonly kind = "ApplicationInstance";
  static readonly kindTitle = "Application";
  static readonly namespaced = true;
  static readonly apiVersion = syntheticApiVersion;
  static readonly apiBase = `/apis/${syntheticApiVersion}/applicationinstance`;
  declare readonly metadata: ApplicationMetadata;

  getApplication(): string {
    return this.metadata.application ?? "";
  }

  getInstance(): string {
    return this.metadata.instance ?? "";
  }

  getVersion(): string {
    return this.metadata.version ?? "";
  }

  getManagedBy(): string {
    return this.metadata.managedBy ?? "";
  }

  getPartOf(): string {
    return this.metadata.partOf ?? "";
  }

  /** The first of its workloads. */
  getWorkload(): Workload | undefined {
    return this.getWorkloads()[0];
  }

  getWorkloads(): readonly Workload[] {
    return this.spec.workloads ?? [];
  }

  /** As they are now. */
  getPods(): readonly Pod[] {
    return this.spec.pods?.get() ?? [];
  }

  getStatus(): ApplicationStatus {
    return getApplicationStatusByPods(this.getPods());
  }

  override getSearchFields(): string[] {
    return [
      ...getDefaultSearchFields(this),
      this.getApplication(),
      this.getInstance(),
      this.getVersion(),
      this.getManagedBy(),
      this.getPartOf(),
      this.getStatus(),
      ...this.getWorkloads().map((workload) => workload.getName()),
    ];
  }
}

/** The status of an application: that of the pod that is worst off. */
export const getApplicationStatusByPods = (pods: readonly Pod[]): ApplicationStatus => {
  const words = new Set(pods.map((pod) => pod.getStatus()));
  const worst = (["Failed", "Evicted", "Pending"] as const).find((word) => words.has(word));

  return worst ?? (words.size > 0 ? "Running" : "Pending");
};
