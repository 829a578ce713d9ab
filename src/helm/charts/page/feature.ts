/*
 * Puts the chart pages together as one feature: it registers the injectables of its modules and
 * names the other features they rely on. The modules find each other through the container, so
 * being imported somewhere is not enough; one that is missing from the list would leave its
 * injectables unknown.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { installHelmChartTabFeature } from "#helm/installing/page/feature.ts";
import { helmRepoAddDialogFeature } from "#helm/repositories/page/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import {
  itemListExportFeature,
  itemListItemCountFeature,
  itemListSearchFeature,
} from "#resources/lists/toolbar/page/feature.ts";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as chartIcon from "./chart-icon.tsx";
import * as chartPanel from "./chart-panel.tsx";
import * as chartVersions from "./chart-versions.ts";
import * as charts from "./charts.ts";
import * as chartsList from "./charts-list.tsx";
import * as install from "./install.ts";
import * as shownChart from "./shown-chart.ts";

/** Lists the charts of all repositories, and shows each. */
export const helmChartsFeature = getFeature({
  id: "helm-charts",
  // The modules are passed as whole namespaces, so a new file needs both an import above and an
  // entry here. The dependencies below supply what these modules inject from elsewhere, such as
  // the notification of a failed listing or the dock in which a chart is installed.
  register: (di) =>
    registerInjectablesFromModules(di, [
      chartIcon,
      chartPanel,
      charts,
      chartsList,
      chartVersions,
      install,
      shownChart,
    ]),
  dependencies: [
    installHelmChartTabFeature,
    helmRepoAddDialogFeature,
    helmApiFeature,
    clusterScopedDockViewFeature,
    itemListExportFeature,
    itemListItemCountFeature,
    itemListSearchFeature,
    kubeObjectListLayoutFeature,
    markdownFeature,
    notificationsFeature,
    selectFeature,
  ],
});
