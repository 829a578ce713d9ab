import type { ObservableSet } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

export const deleteClusterChannel = getRequestChannel<string, void>("delete-cluster");
export const setClusterAsDeletingChannel = getRequestChannel<string, void>(
  "set-cluster-as-deleting",
);
export const clearClusterAsDeletingChannel = getRequestChannel<string, void>(
  "clear-cluster-as-deleting",
);

type Request = () => (clusterId: string) => Promise<void>;

/** Disconnects a cluster, and forgets what only the application kept for it. */
export const requestDeleteClusterInjectionToken = getInjectionToken2<Request>({
  id: "request-delete-cluster-injection-token",
  cardinality: "one",
})();

/** From then on main knows that the cluster is about to go. */
export const requestSetClusterAsDeletingInjectionToken = getInjectionToken2<Request>({
  id: "request-set-cluster-as-deleting-injection-token",
  cardinality: "one",
})();

export const requestClearClusterAsDeletingInjectionToken = getInjectionToken2<Request>({
  id: "request-clear-cluster-as-deleting",
  cardinality: "one",
})();

/** The ids of these clusters. The catalog leaves them out already. Only in main. */
export const clustersThatAreBeingDeletedInjectionToken = getServiceInjectionToken<
  ObservableSet<string>
>("clusters-that-are-being-deleted");
