/*
 * Holds what the kinds that make pods from a template have in common: reading selectors, images,
 * scheduling settings, conditions and replica counts. Getters about pods go through the template,
 * those about progress through the status. Missing parts turn into empty lists, empty objects or
 * 0, so callers needn't check for them. Spec and status are type parameters that subclasses
 * narrow.
 */
import type {
  Affinity,
  Container,
  PodTemplateSpec,
  Toleration,
} from "kubernetes-types/core/v1.d.ts";
import type { LabelSelector } from "kubernetes-types/meta/v1.d.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { KubeObject, stringifyLabels } from "#kube/api/kube-object.ts";

export type WorkloadCondition = {
  readonly type: string;
  readonly status: string;
  readonly reason?: string;
  readonly message?: string;
  readonly lastTransitionTime?: string;
};

type WorkloadSpec = {
  readonly template?: PodTemplateSpec;
  readonly replicas?: number;
  /** Of replication controllers it holds the labels themselves. */
  readonly selector?: LabelSelector | Readonly<Record<string, string>>;
};

type WorkloadStatus = {
  readonly conditions?: readonly WorkloadCondition[];
  readonly observedGeneration?: number;
  readonly replicas?: number;
  readonly readyReplicas?: number;
  readonly availableReplicas?: number;
};

/**
 * Containers without an image are skipped, and an image used twice is listed twice.
 */
const toImages = (containers: readonly Container[] = []) =>
  containers.map(({ image }) => image).filter(isDefined);

/** An object that makes pods of a template. */
export class Workload<
  Spec extends WorkloadSpec = WorkloadSpec,
  Status extends WorkloadStatus = WorkloadStatus,
> extends KubeObject<Spec, Status> {
  static readonly namespaced = true;

  /** The labels by which it knows its pods. */
  getSelectors(): string[] {
    const { selector = {} } = this.spec as WorkloadSpec;
    // Tells the two forms apart by their values. `{ app: "web" }` holds only strings and is used
    // as it is, whereas in `{ matchLabels: { app: "web" } }` the value is an object, so the inner
    // labels are taken. An empty selector counts as plain. `matchExpressions` don't show in the
    // result.
    const isPlain = Object.values(selector).every((value) => typeof value === "string");

    return stringifyLabels(
      isPlain ? (selector as Readonly<Record<string, string>>) : (selector.matchLabels as never),
    );
  }

  /**
   * The empty object spares the getters built on this a check for the template itself; they still
   * have to allow for a missing `metadata` or `spec`.
   */
  getTemplate(): PodTemplateSpec {
    return (this.spec as WorkloadSpec).template ?? {};
  }

  getTemplateLabels(): string[] {
    return stringifyLabels(this.getTemplate().metadata?.labels);
  }

  getNodeSelectors(): string[] {
    return stringifyLabels(this.getTemplate().spec?.nodeSelector);
  }

  getTolerations(): readonly Toleration[] {
    return this.getTemplate().spec?.tolerations ?? [];
  }

  getAffinity(): Affinity {
    return this.getTemplate().spec?.affinity ?? {};
  }

  /**
   * Counts the sorts of affinity, not their rules: one `nodeAffinity` with five terms gives 1, and
   * a `podAntiAffinity` beside it makes 2.
   */
  getAffinityNumber(): number {
    return Object.keys(this.getAffinity()).length;
  }

  /** Those of its containers, then those of its init containers. */
  getImages(): readonly string[] {
    return [...this.getContainerImages(), ...this.getInitContainerImages()];
  }

  getContainerImages(): readonly string[] {
    return toImages(this.getTemplate().spec?.containers);
  }

  getInitContainerImages(): readonly string[] {
    return toImages(this.getTemplate().spec?.initContainers);
  }

  getConditions(): readonly WorkloadCondition[] {
    return this.status?.conditions ?? [];
  }

  /** The types of those that hold. */
  getConditionsText(): string {
    // A condition's status is text and may also be "Unknown", hence the comparison with "True".
    // With Available "True" and Progressing "False" the result is "Available".
    return this.getConditions()
      .filter(({ status }) => status === "True")
      .map(({ type }) => type)
      .join(" ");
  }

  /**
   * Kubernetes counts generations from 1, so 0 means that no controller has reported on the object
   * yet.
   */
  getObservedGeneration(): number {
    return this.status?.observedGeneration ?? 0;
  }

  /**
   * What the spec asks for; the three getters after it give what the status reports, and may lag
   * behind.
   */
  getDesiredReplicas(): number {
    return (this.spec as WorkloadSpec).replicas ?? 0;
  }

  getCurrentReplicas(): number {
    return this.status?.replicas ?? 0;
  }

  /**
   * Kubernetes may leave a count of zero out of the status, so a missing one reads as 0.
   */
  getCurrentReadyReplicas(): number {
    return this.status?.readyReplicas ?? 0;
  }

  getCurrentAvailableReplicas(): number {
    return this.status?.availableReplicas ?? 0;
  }
}
