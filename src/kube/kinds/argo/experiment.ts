import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";
import { declareArgoKind } from "./declare-argo-kind.ts";

type ExperimentSpec = {
  readonly duration: string;
  readonly templates: readonly { readonly name: string; readonly replicas?: number }[];
  readonly analyses: readonly {
    readonly name: string;
    readonly templateName: string;
    readonly clusterScope?: boolean;
  }[];
};

type ExperimentStatus = {
  readonly phase: string;
  readonly message: string;
  readonly availableAt: string;
  readonly templateStatuses: readonly {
    readonly name: string;
    readonly readyReplicas?: number;
    readonly status?: string;
    readonly message?: string;
  }[];
  readonly analysisRuns: readonly {
    readonly name: string;
    readonly analysisRun?: string;
    readonly phase?: string;
    readonly message?: string;
  }[];
};

/** Pods that run for a while to be compared with each other. */
export class Experiment extends KubeObjectWithHandedOutMethods<ExperimentSpec, ExperimentStatus> {
  static readonly kind = "Experiment";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/experiments";

  getPhase(): string {
    return this.status?.phase ?? "Pending";
  }

  getMessage(): string | undefined {
    return this.status?.message;
  }

  getDuration(): string | undefined {
    return this.spec.duration;
  }

  getAvailableAt(): string | undefined {
    return this.status?.availableAt;
  }

  getTemplates() {
    return (this.spec.templates ?? []).map(({ name, replicas: desiredReplicas = 1 }) => {
      const found = this.status?.templateStatuses?.find((template) => template.name === name);
      const { readyReplicas = 0, status, message } = found ?? {};

      return { name, desiredReplicas, readyReplicas, status, message };
    });
  }

  getAnalyses() {
    return (this.spec.analyses ?? []).map(({ name, templateName, clusterScope }) => {
      const found = this.status?.analysisRuns?.find((run) => run.name === name);
      const { analysisRun: analysisRunName, phase, message } = found ?? {};

      return {
        name,
        templateName,
        clusterScope: clusterScope === true,
        analysisRunName,
        phase,
        message,
      };
    });
  }
}

export const experimentsKindBunch = declareArgoKind(Experiment);
