import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
import { telemetryRendererFeature } from "#settings/telemetry/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as applicationReport from "./application-report.ts";
import * as architecture from "./architecture.ts";
import * as generalReport from "./general-report.ts";

/** Tells the makers what kind of installation this is, and what kinds of clusters it works with. */
export const telemetryUseCasesFeature = getFeature({
  id: "telemetry-use-cases",
  register: (di) =>
    registerInjectablesFromModules(di, [applicationReport, architecture, generalReport]),
  dependencies: [
    applicationFeature,
    clusterCommonFeature,
    electronRendererFeature,
    entityAggregatorRendererFeature,
    persistedStateFeature,
    telemetryRendererFeature,
    timersFeature,
    utilityFeature,
    varsFeature,
  ],
});
