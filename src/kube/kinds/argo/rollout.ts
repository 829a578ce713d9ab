/*
 * Answers questions about a Rollout from its spec and status: which strategy it has, how far an
 * update has come, what weight is set, and which pods and analysis runs belong to it. The getters
 * store nothing and work from the object as it stands. Phase and message both ask first whether
 * the status is up to date and then whether a pause is still being lifted, so the two agree. The
 * canary getters build on one another: the steps give the index, the index gives the current step,
 * and both give the set weight.
 */
import type { PodTemplateSpec } from "kubernetes-types/core/v1.d.ts";
import type { Condition } from "kubernetes-types/meta/v1.d.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { KubeObjectWithHandedOutMethods } from "../handed-out-methods.ts";
import { declareArgoKind } from "./declare-argo-kind.ts";

/** Each step has one of these. */
export type CanaryStep = {
  readonly setWeight?: number;
  readonly pause?: { readonly duration?: string | number };
  readonly setCanaryScale?: {
    readonly replicas?: number;
    readonly weight?: number;
    readonly matchTrafficWeight?: boolean;
  };
  readonly analysis?: {
    readonly templates?: readonly { readonly templateName?: string }[];
  };
  readonly experiment?: {
    readonly duration?: string;
    readonly templates?: readonly { readonly name?: string }[];
  };
  readonly setHeaderRoute?: { readonly name?: string };
  readonly setMirrorRoute?: { readonly name?: string; readonly percentage?: number };
  readonly plugin?: { readonly name?: string };
};

type CanaryStrategy = {
  readonly steps?: readonly CanaryStep[];
  readonly stableService?: string;
  readonly canaryService?: string;
};

type BlueGreenStrategy = {
  readonly activeService?: string;
  readonly previewService?: string;
  readonly autoPromotionEnabled?: boolean;
};

/**
 * The getters allow for any of these being absent, though they are written as required here.
 */
type RolloutSpec = {
  readonly replicas: number;
  readonly paused: boolean;
  readonly strategy: {
    readonly canary?: CanaryStrategy;
    readonly blueGreen?: BlueGreenStrategy;
  };
  readonly template: PodTemplateSpec;
  readonly workloadRef: {
    readonly apiVersion?: string;
    readonly kind?: string;
    readonly name?: string;
  };
};

type AnalysisRunStatus = {
  readonly name?: string;
  readonly status?: string;
  readonly message?: string;
};

export type PauseCondition = { readonly reason: string; readonly startTime?: string };

type RolloutStatus = {
  readonly phase: string;
  readonly message: string;
  /** A text, as a rule. */
  readonly observedGeneration: string | number;
  readonly controllerPause: boolean;
  readonly pauseConditions: readonly PauseCondition[];
  readonly abort: boolean;
  readonly abortedAt: string;
  readonly restartedAt: string;
  readonly currentPodHash: string;
  readonly stableRS: string;
  readonly currentStepIndex: number;
  readonly replicas: number;
  readonly updatedReplicas: number;
  readonly readyReplicas: number;
  readonly availableReplicas: number;
  readonly conditions: readonly Condition[];
  readonly canary: {
    readonly weights?: { readonly canary?: { readonly weight?: number } };
    readonly currentStepAnalysisRunStatus?: AnalysisRunStatus;
    readonly currentBackgroundAnalysisRunStatus?: AnalysisRunStatus;
    readonly currentExperiment?: string;
  };
  readonly blueGreen: {
    readonly activeSelector?: string;
    readonly previewSelector?: string;
    readonly prePromotionAnalysisRunStatus?: AnalysisRunStatus;
    readonly postPromotionAnalysisRunStatus?: AnalysisRunStatus;
  };
};

export type RolloutReplicas = {
  readonly desired: number;
  readonly current: number;
  readonly updated: number;
  readonly ready: number;
  readonly available: number;
};

/** Pods that get a new version little by little, or beside the old one. */
export class Rollout extends KubeObjectWithHandedOutMethods<RolloutSpec, RolloutStatus> {
  static readonly kind = "Rollout";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/argoproj.io/v1alpha1/rollouts";

  getStrategyName(): "Canary" | "BlueGreen" | undefined {
    const { canary, blueGreen } = this.spec.strategy ?? {};

    // An empty "canary: {}" is truthy and still counts as Canary. Canary wins if both are there,
    // and with neither the result is undefined.
    return canary ? "Canary" : blueGreen && "BlueGreen";
  }

  getCanaryStrategy(): CanaryStrategy | undefined {
    return this.spec.strategy?.canary;
  }

  getBlueGreenStrategy(): BlueGreenStrategy | undefined {
    return this.spec.strategy?.blueGreen;
  }

  /** Whether its status tells of what it is to be now, and not of an earlier version. */
  isGenerationObserved(): boolean {
    const { generation } = this.metadata;
    const observed = Number(this.status?.observedGeneration);

    // An observed generation that isn't a whole number counts as up to date. That covers a missing
    // status, too, as Number(undefined) is NaN. With generation 5, "4" gives false and "5" gives
    // true.
    return generation === undefined || !Number.isInteger(observed) || observed >= generation;
  }

  /**
   * The controller still has its pause on, but neither the spec nor a pause condition asks for one
   * any more. While a condition is left, the rollout is paused and not unpausing.
   */
  isUnpausing(): boolean {
    return (
      this.status?.controllerPause === true &&
      !this.isPausedBySpec() &&
      this.getPauseConditions().length === 0
    );
  }

  /**
   * A reported phase is passed over while it is out of date. With generation 5 and observed "4", a
   * phase of "Healthy" still comes out as "Progressing", as does a status without a phase.
   */
  getPhase(): string {
    return !this.isGenerationObserved() || this.isUnpausing()
      ? "Progressing"
      : (this.status?.phase ?? "Progressing");
  }

  /**
   * Checks in the same order as getPhase, so that the message explains the phase given there. An
   * empty message becomes undefined.
   */
  getMessage(): string | undefined {
    if (!this.isGenerationObserved()) {
      return "waiting for rollout spec update to be observed";
    }

    return this.isUnpausing()
      ? "waiting for rollout to unpause"
      : this.status?.message || undefined;
  }

  isPausedBySpec(): boolean {
    return this.spec.paused === true;
  }

  getPauseConditions(): readonly PauseCondition[] {
    return this.status?.pauseConditions ?? [];
  }

  isAborted(): boolean {
    return this.status?.abort === true;
  }

  getAbortedAt(): string | undefined {
    return this.status?.abortedAt;
  }

  getRestartedAt(): string | undefined {
    return this.status?.restartedAt;
  }

  /**
   * Needs both hashes: a rollout that has no stable version yet is not being updated, even though
   * its current hash is known.
   */
  isUpdateInProgress(): boolean {
    const current = this.getCurrentHash();
    const stable = this.getStableHash();

    return Boolean(current && stable) && current !== stable;
  }

  getSteps(): readonly CanaryStep[] {
    return this.getCanaryStrategy()?.steps ?? [];
  }

  /**
   * Undefined means that there are no steps, so 0 can be relied on to mean the first one. It is
   * also 0 when there are steps but the status names none yet.
   */
  getCurrentStepIndex(): number | undefined {
    return this.getSteps().length === 0 ? undefined : (this.status?.currentStepIndex ?? 0);
  }

  getCurrentStep(): CanaryStep | undefined {
    // Without steps the index becomes -1, which no array has. After the last of 3 steps the index
    // is 3, which is past the end, so that gives undefined as well.
    return this.getSteps()[this.getCurrentStepIndex() ?? -1];
  }

  hasStepsRemaining(): boolean {
    return this.getCurrentStep() !== undefined;
  }

  /** In percent, what the new version is to get of the traffic. */
  getSetWeight(): number | undefined {
    if (!this.getCanaryStrategy()) {
      return undefined;
    }

    // Has to come before the steps are looked at, since they would still give the weight of the
    // step where the rollout was aborted.
    if (this.isAborted()) {
      return 0;
    }

    const steps = this.getSteps();
    // Without steps the index is 0 and so is the length, which leads to 100 below: the new version
    // gets everything at once.
    const index = this.getCurrentStepIndex() ?? steps.length;

    // A step without a weight keeps the one set before it. With the steps setWeight 20, pause,
    // setWeight 60, index 1 gives 20, index 2 gives 60 and index 3, past the end, gives 100. If
    // the first step is a pause, index 0 gives 0.
    return index >= steps.length
      ? 100
      : (steps.slice(0, index + 1).findLast(({ setWeight }) => setWeight !== undefined)
          ?.setWeight ?? 0);
  }

  /**
   * The weight that the status reports, which may differ from getSetWeight. Undefined when none is
   * reported, which is not the same as 0.
   */
  getActualWeight(): number | undefined {
    return this.status?.canary?.weights?.canary?.weight;
  }

  getReplicas(): RolloutReplicas {
    const {
      replicas: current = 0,
      updatedReplicas: updated = 0,
      readyReplicas: ready = 0,
      availableReplicas: available = 0,
    } = this.status ?? {};

    // Kubernetes takes a missing count as 1. A count of 0 stays 0, for a rollout that is scaled
    // down.
    return { desired: this.spec.replicas ?? 1, current, updated, ready, available };
  }

  getStableHash(): string | undefined {
    return this.status?.stableRS;
  }

  getCurrentHash(): string | undefined {
    return this.status?.currentPodHash;
  }

  getActiveHash(): string | undefined {
    return this.status?.blueGreen?.activeSelector;
  }

  getPreviewHash(): string | undefined {
    return this.status?.blueGreen?.previewSelector;
  }

  /**
   * Init containers are left out, and an image used by two containers is listed twice. Empty when
   * the rollout has no template of its own and refers to a workload.
   */
  getImages(): readonly string[] {
    return (this.spec.template?.spec?.containers ?? [])
      .map(({ image }) => image)
      .filter(isDefined)
      .filter(Boolean);
  }

  /** What has the template of the pods, where the rollout has none. */
  getWorkloadRef(): RolloutSpec["workloadRef"] | undefined {
    return this.spec.workloadRef;
  }

  getConditions(): readonly Condition[] {
    return this.status?.conditions ?? [];
  }

  /**
   * In a fixed order: step, background, before promotion, after promotion. Entries without a name
   * are dropped, and writing the name again lets the type promise that it is there.
   */
  getCurrentAnalysisRuns(): readonly (AnalysisRunStatus & { readonly name: string })[] {
    const { canary, blueGreen } = this.status ?? {};

    return [
      canary?.currentStepAnalysisRunStatus,
      canary?.currentBackgroundAnalysisRunStatus,
      blueGreen?.prePromotionAnalysisRunStatus,
      blueGreen?.postPromotionAnalysisRunStatus,
    ].flatMap((run) => (run?.name ? [{ ...run, name: run.name }] : []));
  }

  getCurrentExperiment(): string | undefined {
    return this.status?.canary?.currentExperiment || undefined;
  }
}

export const rolloutsKindBunch = declareArgoKind(Rollout);
