/*
 * Reads from a Kubernetes node what its price depends on. The cloud comes from the provider id,
 * the sizes from the reported capacity and the rest from labels, and whatever is absent becomes
 * undefined, false or 0 instead of an error.
 */
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";

/** The facts that matter for the price of a node. */
export type NodeFacts = {
  readonly name: string;
  readonly cloud?: "aws" | "gcp" | "azure" | undefined;
  readonly instanceType?: string | undefined;
  readonly region?: string | undefined;
  readonly isSpot: boolean;
  readonly isArm: boolean;
  readonly cpuCores: number;
  readonly ramBytes: number;
  readonly gpus: number;
};

/**
 * Matched against the start of the provider id. With another scheme the cloud stays undefined, and
 * the pricer then looks up no list price.
 */
const clouds = { "aws://": "aws", "gce://": "gcp", "azure://": "azure" } as const;

/** How the clouds, and what adds nodes there, mark those that can be taken away at any time. */
const spotLabels = {
  "karpenter.sh/capacity-type": "spot",
  "eks.amazonaws.com/capacityType": "SPOT",
  "cloud.google.com/gke-spot": "true",
  "cloud.google.com/gke-preemptible": "true",
  "kubernetes.azure.com/scalesetpriority": "spot",
  "node.kubernetes.io/instance-lifecycle": "spot",
};

export const getNodeFacts = ({ metadata, spec, status }: KubeObject): NodeFacts => {
  const { name, labels = {} } = metadata;
  const providerId = String(spec.providerID ?? "");
  const capacity = (status?.capacity ?? {}) as Readonly<Record<string, string>>;
  // A resource that the node does not report counts as 0, so a node without GPUs needs no special
  // case.
  const read = (resource: string) => quantityToNumber(capacity[resource] ?? "0") ?? 0;

  // Current labels go before their older beta names. One spot label with exactly the value above,
  // case included, makes it a spot node.
  return {
    name,
    cloud: Object.entries(clouds).find(([scheme]) => providerId.startsWith(scheme))?.[1],
    instanceType:
      labels["node.kubernetes.io/instance-type"] ?? labels["beta.kubernetes.io/instance-type"],
    region:
      labels["topology.kubernetes.io/region"] ?? labels["failure-domain.beta.kubernetes.io/region"],
    isSpot: Object.entries(spotLabels).some(([label, value]) => labels[label] === value),
    isArm: (labels["kubernetes.io/arch"] ?? labels["beta.kubernetes.io/arch"]) === "arm64",
    cpuCores: read("cpu"),
    ramBytes: read("memory"),
    gpus: read("nvidia.com/gpu") + read("amd.com/gpu"),
  };
};
