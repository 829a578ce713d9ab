import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  applicationVersionInjectionToken,
  operatingSystemDescriptionInjectionToken,
} from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { cloneDeeply } from "#core/utilities/reactive/plain-data.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { requestEntitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";

/** Tells how many clusters there are, and of which kind those are that were ever connected. */
export const reportGeneralAppDataInjectable = make("report-general-app-data", (di) => {
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);
  const report = (name: string, params: Readonly<Record<string, unknown>>) =>
    tellTelemetry({ name, action: "report", userInteraction: false, params });

  return async () => {
    const clusters = await di.inject(requestEntitiesWithKindInjectionToken)(clusterEntityKind);

    report("generic-data", {
      appVersion: di.inject(applicationVersionInjectionToken),
      os: di.inject(operatingSystemDescriptionInjectionToken),
      clustersCount: clusters.length,
      extensions: [],
    });

    for (const { metadata } of clusters) {
      const facts = di.inject(clusterMetadataInjectionToken, metadata.id);

      if (facts.get("lastSeen") !== undefined) {
        report("cluster-data", {
          id: facts.get("id"),
          kubeSystemId: facts.get("kubeSystemId"),
          managed: metadata.sourceId.includes("entity-source-ostrel-spaces"),
          kubernetesVersion: facts.get("version") ?? "unknown",
          distribution: facts.get("distribution") ?? "unknown",
          nodesCount: facts.get("nodes"),
          nodeTypes: cloneDeeply(facts.get("nodeTypes")),
          lastSeen: facts.get("lastSeen"),
          prometheus: cloneDeeply(facts.get("prometheus")),
        });
      }
    }
  };
});

const hour = 3_600_000;

export const startReportingGeneralAppDataAndGetStopperInjectable = make(
  "start-reporting-general-app-data-and-get-stopper",
  (di) => async () => {
    const report = di.inject(reportGeneralAppDataInjectable);
    await report();

    return di.inject(setControlledIntervalInjectionToken)(
      di.inject(withOrphanPromiseForInjectionToken)("report-general-app-data")(report),
      hour,
    );
  },
);

export const generalAppDataReporterBunch = getTemporalStartableStoppable({
  id: "general-app-data-reporter",
  tags: [applicationWindowOnly],
  getStartAndGetStopper: (di) => di.inject(startReportingGeneralAppDataAndGetStopperInjectable),
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
