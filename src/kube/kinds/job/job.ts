import type { JobSpec, JobStatus } from "kubernetes-types/batch/v1.d.ts";
import { Workload, type WorkloadCondition } from "#kube/kinds/workload/workload.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Job extends Workload<JobSpec, JobStatus> {
  static readonly kind = "Job";
  static readonly apiBase = "/apis/batch/v1/jobs";

  getDesiredCompletions(): number {
    return this.spec.completions ?? 0;
  }

  getCompletions(): number {
    return this.status?.succeeded ?? 0;
  }

  getParallelism(): number | undefined {
    return this.spec.parallelism;
  }

  /** How it ended, or that it is suspended. Nothing while it runs. */
  getCondition(): WorkloadCondition | undefined {
    return this.getConditions().find(
      ({ type, status }) => status === "True" && ["Complete", "Failed", "Suspended"].includes(type),
    );
  }

  /** When it has completed or failed. The cluster keeps a time of its own only for those that have completed. */
  getFinishTime(): string | undefined {
    const condition = this.getCondition();

    return (
      this.status?.completionTime ??
      (condition?.type === "Failed" ? condition.lastTransitionTime : undefined)
    );
  }
}

export const jobKindBunch = declareNamespacedKind(Job, { api: { checkPreferredVersion: true } });
export const jobApiInjectionToken = jobKindBunch.apiInjectionToken;
export const jobStoreInjectionToken = jobKindBunch.storeInjectionToken;
export const jobsInjectionToken = jobKindBunch.consumables.resourcesInjectionToken;
export const isJob = jobKindBunch.isOfKind;
