/*
 * Bundles the Argo pages into one feature that an application can register. Whole modules are
 * imported as namespaces and handed to `registerInjectablesFromModules`, so their injectables
 * needn't be named one by one. The dependencies are the features whose services the modules inject
 * or build on, such as telemetry for the buttons and confirmed actions for what changes the
 * cluster.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { portForwardFeature } from "#helm/port-forwards/page/feature.ts";
import { argoKubeObjectsFeature } from "#kube/kinds/argo/feature.ts";
import { kubeClusterResourcesFeature } from "#kube/resource-sources/feature.ts";
import { confirmedActionsFeature } from "#resources/confirmed-actions/page/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { sectionedDashboardFeature } from "../feature.ts";
import * as activity from "./activity.tsx";
import * as analyses from "./analyses.tsx";
import * as appActions from "./app-actions.tsx";
import * as appProjects from "./app-projects.ts";
import * as appSelection from "./app-selection.tsx";
import * as applicationSets from "./application-sets.ts";
import * as applications from "./applications.tsx";
import * as argoObjects from "./argo-objects.ts";
import * as attention from "./attention.tsx";
import * as dashboard from "./dashboard.tsx";
import * as experiments from "./experiments.tsx";
import * as health from "./health.tsx";
import * as openArgoCd from "./open-argo-cd.tsx";
import * as rolloutActions from "./rollout-actions.tsx";
import * as rollouts from "./rollouts.ts";
import * as secretPages from "./secret-pages.tsx";

/**
 * The pages of Argo CD and Argo Rollouts: what these have deployed, what holds it up, and what can be done about it.
 */
export const argoResourceFeature = getFeature({
  id: "argo-resource",
  // A new module with injectables has to be both imported above and added to this list, or this
  // feature won't register them. `appSelection`, for example, brings both the modal and its
  // opener, which the sync and refresh buttons inject. Modules with only components or helper
  // functions, such as the one with those buttons, needn't be here, as they are imported directly
  // where they are used.
  register: (di) =>
    registerInjectablesFromModules(di, [
      activity,
      analyses,
      appActions,
      appProjects,
      appSelection,
      applicationSets,
      applications,
      argoObjects,
      attention,
      dashboard,
      experiments,
      health,
      openArgoCd,
      rolloutActions,
      rollouts,
      secretPages,
    ]),
  dependencies: [
    argoKubeObjectsFeature,
    confirmDialogFeature,
    confirmedActionsFeature,
    kubeClusterResourcesFeature,
    kubeResourceViewsFeature,
    persistedStateFeature,
    portForwardFeature,
    sectionedDashboardFeature,
    tellingTelemetryFeature,
  ],
});
