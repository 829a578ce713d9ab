/*
 * Turns the connection status of a cluster into the phase that its catalog entity shows. Both
 * steps are computed values, so a change of status or readiness reaches whoever observes the
 * entity status without any further call.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterIsReadyInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { entityStatusSourceInjectionToken } from "#kube/entities/contracts.ts";

const phases = {
  "access-granted": "connected",
  "access-denied": "auth-error",
  offline: "connection-error",
  disconnected: "disconnected",
  connecting: "connecting",
  error: "connection-error",
} as const;

export const contextStatusPhaseInjectable = getInjectable({
  id: "context-status-phase",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);

    return computed(() => {
      const phase = phases[status.get()];

      // Access alone isn't enough: with "access-granted" and a cluster that isn't ready yet, the
      // phase is still "connecting". Readiness doesn't matter for the other phases.
      return phase === "connected" && !isReady.get() ? "connecting" : phase;
    });
  },
});

/** Lets the catalog show how each cluster is connected. */
export const kubernetesClusterContextStatusInjectable = getInjectable({
  id: "kubernetes-cluster-context-status",
  injectionToken: entityStatusSourceInjectionToken,
  instantiate: (di) => ({
    forEntityKind: clusterEntityKind,
    watchForEntityStatus: (id) => {
      const phase = di.inject(contextStatusPhaseInjectable, id);

      // Builds a new object only when the phase changes. Going from "offline" to "error" stays
      // "connection-error", so observers aren't told.
      return computed(() => ({ phase: phase.get(), reason: "", message: "" }));
    },
  }),
});
