import { hmac } from "@noble/hashes/hmac.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { mapValues } from "es-toolkit";
import { observable, runInAction } from "mobx";
import {
  getRandomBytesInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type LoadedApplications,
  onApplicationsLoadedInjectionToken,
} from "#kube/kinds/application/application-store.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

/** Never leaves this machine, so that nobody else can tell which names the reports are about. */
export const keyForNamesInjectable = make("key-for-reported-names", async (di) => {
  const key = await di
    .inject(getPersistedInjectionToken)(
      ["telemetry-use-cases", "key-for-names"],
      observable.box("", { deep: false }),
    )
    .promise();

  if (!key.get()) {
    runInAction(() => key.set(bytesToHex(di.inject(getRandomBytesInjectionToken)(32))));
  }

  return hexToBytes(key.get());
});

export const lastReportsInjectable = make("last-application-reports", (di) =>
  di
    .inject(getPersistedInjectionToken)(
      ["telemetry-use-cases", "last-application-reports"],
      observable.map<string, number>([], { deep: false }),
    )
    .promise(),
);

const labelsByParam = {
  workloadsWithNameLabel: "app.kubernetes.io/name",
  workloadsWithManagedByLabel: "app.kubernetes.io/managed-by",
  workloadsWithPartOfLabel: "app.kubernetes.io/part-of",
  workloadsWithVersionLabel: "app.kubernetes.io/version",
  workloadsWithInstanceLabel: "app.kubernetes.io/instance",
  workloadsWithComponentLabel: "app.kubernetes.io/component",
};

const pauseBetweenApplications = 100;

/** Tells how a cluster's workloads group into applications, without telling which these are. */
export const reportApplicationsInjectable = make("report-applications", (di) => {
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);
  const report = (action: string, params: Readonly<Record<string, unknown>>) =>
    tellTelemetry({ name: "application", action, userInteraction: false, params });

  return async ({ clusterId, applications, workloads }: LoadedApplications) => {
    const lastReports = await di.inject(lastReportsInjectable);
    runInAction(() => lastReports.set(clusterId, Date.now()));

    const reportedClusterId = di.inject(clusterMetadataInjectionToken, clusterId).get("id");
    const getShareWith = (label: string) =>
      workloads.filter(({ metadata }) => metadata.labels?.[label]).length / (workloads.length || 1);

    report("app-count-data", {
      clusterId: reportedClusterId,
      count: applications.length,
      workloadCount: workloads.length,
      ...mapValues(labelsByParam, getShareWith),
    });

    const key = await di.inject(keyForNamesInjectable);
    const disguise = (text: string) => bytesToHex(hmac(sha256, key, utf8ToBytes(text)));

    for (const application of applications) {
      report("app-data", {
        clusterId: reportedClusterId,
        id: disguise(application.getId()),
        name: disguise(application.getApplication()),
        managedBy: disguise(application.getManagedBy() || "unknown"),
      });
      await di.inject(delayInjectionToken)(pauseBetweenApplications);
    }
  };
});

const day = 86_400_000;

/** Looking at a cluster's applications is what makes them known. Once a day is enough. */
export const reportLoadedApplicationsInjectable = getInjectable({
  id: "report-loaded-applications",
  injectionToken: onApplicationsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("report-applications")(
      async (loaded: LoadedApplications) => {
        const lastReport = (await di.inject(lastReportsInjectable)).get(loaded.clusterId) ?? 0;

        if (Date.now() - lastReport >= day) {
          await di.inject(reportApplicationsInjectable)(loaded);
        }
      },
    ),
});
