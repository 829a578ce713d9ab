import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { fluxKubeObjectsFeature } from "#kube/kinds/flux/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { sectionedDashboardFeature } from "../feature.ts";
import * as activity from "./activity.tsx";
import * as attention from "./attention.tsx";
import * as dashboard from "./dashboard.tsx";
import * as detailSections from "./detail-sections.tsx";
import * as fluxObjects from "./flux-objects.ts";
import * as health from "./health.tsx";
import * as kindDetails from "./kind-details.tsx";
import * as lists from "./lists.ts";

/** What Flux has deployed, and what holds it up. */
export const fluxResourceFeature = getFeature({
  id: "flux-resource",
  register: (di) =>
    registerInjectablesFromModules(di, [
      activity,
      attention,
      dashboard,
      detailSections,
      fluxObjects,
      health,
      kindDetails,
      lists,
    ]),
  dependencies: [
    fluxKubeObjectsFeature,
    kubeResourceViewsFeature,
    persistedStateFeature,
    sectionedDashboardFeature,
    tellingTelemetryFeature,
  ],
});
