import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import { Alert, Provider } from "#kube/kinds/flux/notifications.ts";
import { HelmRepository } from "#kube/kinds/flux/sources.ts";

/** How far Flux has come with an object. One that waits for another tries again by itself. */
export type FluxState = "ready" | "failing" | "waiting" | "reconciling" | "suspended";

/** Their controllers write nothing about them. */
const neverHasStatus = (object: FluxObject) =>
  object instanceof Alert ||
  object instanceof Provider ||
  (object instanceof HelmRepository && object.getType() === "oci");

export const getFluxState = (object: FluxObject): FluxState => {
  const ready = object.getReadyCondition();

  if (object.isSuspended()) {
    return "suspended";
  }

  if (object.isReady() || (!ready && neverHasStatus(object))) {
    return "ready";
  }

  if (ready?.status !== "False") {
    return "reconciling";
  }

  return ready.reason === "DependencyNotReady" ? "waiting" : "failing";
};
