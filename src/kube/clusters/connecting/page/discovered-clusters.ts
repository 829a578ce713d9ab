/*
 * Sends one telemetry event for a cluster id that the persisted list does not hold yet, and adds
 * the id to that list. The list is loaded first; only then does a reaction start that hands the
 * ids of the changed records to `report`.
 */
import { observable, reaction, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

export const discoveredClustersStateInjectable = make("discovered-clusters-state", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["cluster-manager", "discovered-cluster-ids"],
    observable.array<string>([], { deep: false }),
  ),
);

/** Tells telemetry of every cluster that is new to this user. */
export const reportDiscoveredClustersBunch = getInstantInjectableBunch({
  id: "cluster-telemetry-emitter",
  windows: ["application"],
  run: {
    consumptions: [clusterRecordsInjectionToken, sendTelemetryEventInjectionToken],
    instantiate: (di) => () => async () => {
      const discovered = await di.inject(discoveredClustersStateInjectable)().promise();
      const clusters = di.inject(clusterRecordsInjectionToken)();
      const getSendEvent = di.injectMaybe(sendTelemetryEventInjectionToken);

      const report = async (ids: readonly string[]) => {
        const newIds = ids.filter((id) => !discovered.includes(id));
        // Stored before the first await, so a run that starts meanwhile does not count the same
        // ids again. With a and b stored, the ids a, b, c store c and send one event.
        runInAction(() => discovered.push(...newIds));
        const sendEvent = await getSendEvent();

        for (const _ of newIds) {
          sendEvent?.({ name: "cluster", action: "discovered", userInteraction: false });
        }
      };

      // `map` makes a new array each time, so a change that leaves the ids alone also runs
      // `report`, which then finds nothing new.
      return reaction(() => clusters.get().map(({ id }) => id), report);
    },
  },
});
