/*
 * Puts the cost monitoring together as one feature: it registers the injectables found in the
 * modules listed, and names the features whose injectables these rely on. The modules are imported
 * as namespaces, so another injectable exported from one of them needs no change here, while a new
 * module needs both an import and an entry in the list.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchFeature } from "#core/fetch/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { prometheusForRendererFeature } from "#metrics/resource-metrics/page/feature.ts";
import { findingServicesFeature } from "#metrics/services/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { chartFeature } from "#ui/components/charts/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import * as assistantFunctions from "./assistant-functions.ts";
import * as azurePrices from "./azure-prices.ts";
import * as costSource from "./cost-source.ts";
import * as estimatedProvider from "./estimated-provider.ts";
import * as figures from "./figures.ts";
import * as ledger from "./ledger.ts";
import * as namespaceTable from "./namespace-table.ts";
import * as openCostProvider from "./open-cost-provider.ts";
import * as page from "./page.tsx";
import * as rates from "./rates.ts";
import * as settingsBlock from "./settings-block.tsx";

/** The costs of clusters. */
export const costMonitoringFeature = getFeature({
  id: "cost-monitoring",
  // Plain components such as the dashboard, the chart and the empty state export no injectables
  // and are imported where they are used. The price catalogues are left out as well: importing
  // them here would undo their loading on demand. The dependencies follow what the code injects:
  // fetching and telemetry for the Azure prices, for example, and timers for the empty state.
  register: (di) =>
    registerInjectablesFromModules(di, [
      assistantFunctions,
      azurePrices,
      costSource,
      estimatedProvider,
      figures,
      ledger,
      namespaceTable,
      openCostProvider,
      page,
      rates,
      settingsBlock,
    ]),
  dependencies: [
    clusterSettingsFeature,
    clusterStateFeature,
    chartFeature,
    fetchFeature,
    findingServicesFeature,
    kubeKindsFeature,
    kubeObjectListLayoutFeature,
    persistedStateFeature,
    prometheusForRendererFeature,
    selectFeature,
    switchFeature,
    tellingTelemetryFeature,
    timersFeature,
  ],
});
