import { declareClusterKind } from "../declare-kind.ts";
import { followedClosely } from "../followed-closely.ts";
import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";
import { declareArgoKind } from "./declare-argo-kind.ts";

/** Something that is measured to find out whether a new version does well. */
export type AnalysisMetric = {
  readonly name: string;
  readonly interval?: string;
  readonly successCondition?: string;
  /** Has one key, which says who measures it. */
  readonly provider?: object;
};

export type AnalysisArgument = {
  readonly name: string;
  readonly value?: string;
  readonly valueFrom?: {
    readonly secretKeyRef?: { readonly name: string; readonly key: string };
    readonly fieldRef?: { readonly fieldPath: string };
  };
};

/** "prometheus" */
export const getMetricProvider = ({
  provider,
}: Pick<AnalysisMetric, "provider">): string | undefined => Object.keys(provider ?? {})[0];

/** The value of an argument, or where it comes from: "secret prometheus/token" */
export const describeArgumentValue = ({
  value,
  valueFrom: { secretKeyRef, fieldRef } = {},
}: Omit<AnalysisArgument, "name">): string | undefined => {
  if (value !== undefined) {
    return value;
  }

  return secretKeyRef
    ? `secret ${secretKeyRef.name}/${secretKeyRef.key}`
    : fieldRef && `field ${fieldRef.fieldPath}`;
};

type AnalysisSpec = {
  readonly metrics: readonly AnalysisMetric[];
  readonly args: readonly AnalysisArgument[];
};

class Analysis<Status extends object = object> extends KubeObjectWithHandedOutMethods<
  AnalysisSpec,
  Status
> {
  getMetrics(): readonly AnalysisMetric[] {
    return this.spec.metrics ?? [];
  }

  getArgs(): readonly AnalysisArgument[] {
    return this.spec.args ?? [];
  }
}

export class AnalysisTemplate extends Analysis {
  static readonly kind = "AnalysisTemplate";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/analysistemplates";
}

export class ClusterAnalysisTemplate extends Analysis {
  static readonly kind = "ClusterAnalysisTemplate";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/clusteranalysistemplates";
}

export type MetricResult = {
  readonly name: string;
  readonly phase?: string;
  readonly message?: string;
  readonly successful?: number;
  readonly failed?: number;
  readonly count?: number;
  readonly measurements?: readonly { readonly phase?: string; readonly value?: string }[];
};

type AnalysisRunStatus = {
  readonly phase: string;
  readonly message: string;
  readonly startedAt: string;
  readonly completedAt: string;
  readonly metricResults: readonly MetricResult[];
};

export class AnalysisRun extends Analysis<AnalysisRunStatus> {
  static readonly kind = "AnalysisRun";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/analysisruns";

  getPhase(): string {
    return this.status?.phase ?? "Pending";
  }

  getMessage(): string | undefined {
    return this.status?.message;
  }

  isCompleted(): boolean {
    return !["Pending", "Running"].includes(this.getPhase());
  }

  getMetricResults(): readonly MetricResult[] {
    return this.status?.metricResults ?? [];
  }

  getStartedAt(): string | undefined {
    return this.status?.startedAt;
  }

  getCompletedAt(): string | undefined {
    return this.status?.completedAt;
  }

  /** The rollout or experiment that it is made for. */
  getOwner(): { readonly kind: string; readonly name: string; readonly uid: string } | undefined {
    const owner = this.getOwnerRefs().find(({ kind }) => ["Rollout", "Experiment"].includes(kind));

    return owner && { kind: owner.kind, name: owner.name, uid: owner.uid };
  }

  getRevision(): string | undefined {
    return this.metadata.annotations?.["rollout.argoproj.io/revision"];
  }

  getPodTemplateHash(): string | undefined {
    return this.metadata.labels?.["rollouts-pod-template-hash"];
  }
}

export const analysisTemplatesKindBunch = declareArgoKind(AnalysisTemplate);
export const clusterAnalysisTemplatesKindBunch = declareClusterKind(ClusterAnalysisTemplate, {
  store: followedClosely,
});
export const analysisRunsKindBunch = declareArgoKind(AnalysisRun);
