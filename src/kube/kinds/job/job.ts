import type { JobSpec, JobStatus } from "kubernetes-types/batch/v1.d.ts";
import { isOfKind } from "#kube/api/kube-object.ts";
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
}

export const jobKindBunch = declareNamespacedKind(Job, { api: { checkPreferredVersion: true } });
export const jobApiInjectionToken = jobKindBunch.apiInjectionToken;
export const jobStoreInjectionToken = jobKindBunch.storeInjectionToken;
export const jobsInjectionToken = jobKindBunch.consumables.resourcesInjectionToken;

export const isJob = (object: unknown): object is Job =>
  isOfKind(object, [
    { apiVersion: "batch/v1", kind: "Job" },
    { apiVersion: "batch/v1beta1", kind: "Job" },
  ]);
