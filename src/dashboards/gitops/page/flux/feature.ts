/*
 * Bundles the modules of the Flux pages into one feature of the container. Each module is imported
 * as a namespace and handed over whole, so an injectable has to be exported from its module to be
 * found, and a new module has to be added to both the imports and the list. The dependencies name
 * the features that this one builds on, among them the one for the Flux kinds whose stores the
 * pages read.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { fluxKubeObjectsFeature } from "#kube/kinds/flux/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { sectionedDashboardFeature } from "../feature.ts";
import * as activity from "./activity.tsx";
import * as attention from "./attention.tsx";
import * as dashboard from "./dashboard.tsx";
import * as deployers from "./deployers.tsx";
import * as detailSections from "./detail-sections.tsx";
import * as fluxObjects from "./flux-objects.ts";
import * as health from "./health.tsx";
import * as images from "./images.tsx";
import * as notifications from "./notifications.tsx";
import * as sources from "./sources.tsx";

/** The pages of Flux: what it has deployed, and what holds it up. */
export const fluxResourceFeature = getFeature({
  id: "flux-resource",
  register: (di) =>
    registerInjectablesFromModules(di, [
      activity,
      attention,
      dashboard,
      deployers,
      detailSections,
      fluxObjects,
      health,
      images,
      notifications,
      sources,
    ]),
  dependencies: [
    fluxKubeObjectsFeature,
    kubeResourceViewsFeature,
    persistedStateFeature,
    sectionedDashboardFeature,
    tellingTelemetryFeature,
  ],
});
