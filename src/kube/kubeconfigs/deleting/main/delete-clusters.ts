/*
 * Main's side of deleting a cluster. One observable set holds the ids of clusters on their way
 * out; two request handlers add to it and take from it. A third does the deleting: it disconnects
 * the cluster, removes its stored file and waits until discovery no longer reports the id. That
 * third handler doesn't touch the set, so a caller marks the cluster, and clears the mark, with
 * requests of its own.
 */
import { runInAction, when } from "mobx";
import { directoryForOstrelLocalStorageInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { isFileNamePart } from "#core/utilities/texts/file-names.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { requestClusterDeactivationInjectionToken } from "#kube/clusters/contracts.ts";
import { discoveredLocalKubeConfigsInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { removeFileIfExistsInjectionToken } from "#storage/file-system/contracts.ts";
import {
  clearClusterAsDeletingChannel,
  clustersThatAreBeingDeletedInjectionToken,
  deleteClusterChannel,
  setClusterAsDeletingChannel,
} from "../contracts.ts";

/** Far longer than it takes to see that a file has changed. */
const longestWaitForFile = 5_000;

export const clustersThatAreBeingDeletedInjectable = provide(
  clustersThatAreBeingDeletedInjectionToken,
  () => createObservableSet<string>(),
);

export const setClusterAsDeletingChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: setClusterAsDeletingChannel,
  getHandler: (di) => {
    const clusters = di.inject(clustersThatAreBeingDeletedInjectionToken);

    // `void` drops the set that `add` returns, so the request is answered with nothing, as its
    // channel declares. Marking an id twice changes nothing.
    return (clusterId) => runInAction(() => void clusters.add(clusterId));
  },
});

export const clearClusterAsDeletingChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: clearClusterAsDeletingChannel,
  getHandler: (di) => {
    const clusters = di.inject(clustersThatAreBeingDeletedInjectionToken);

    return (clusterId) => runInAction(() => void clusters.delete(clusterId));
  },
});

export const deleteClusterChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: deleteClusterChannel,
  getHandler: async (di) => {
    const disconnect = di.inject(requestClusterDeactivationInjectionToken);
    const removeFile = di.inject(removeFileIfExistsInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken);
    const discovered = di.inject(discoveredLocalKubeConfigsInjectionToken);
    const localStorageFolder = await di.inject(directoryForOstrelLocalStorageInjectionToken);
    const [sendTelemetryEvent] = await Promise.all(di.injectMany(sendTelemetryEventInjectionToken));

    // The answer comes once discovery has dropped the id, or when that wait has run for 5 seconds.
    // Running out of time is no failure: the cluster is disconnected by then.
    return async (clusterId) => {
      // The id becomes part of a path below, so one that can't be part of a file name is refused
      // before anything is disconnected or removed.
      if (!isFileNamePart(clusterId)) {
        throw new Error("There is no such cluster");
      }

      sendTelemetryEvent?.({ name: "cluster", action: "remove", userInteraction: true });
      // If this rejects, the whole request does, and the stored file stays.
      await disconnect(clusterId);
      await removeFile(joinPaths(localStorageFolder, `${clusterId}.json`));

      // Else the catalog would show it once more, until the change of its kubeconfig is seen.
      await when(() => discovered.get().every(({ id }) => id !== clusterId), {
        timeout: longestWaitForFile,
      }).catch(noop);
    };
  },
});
