/*
 * Shows the charts of the repositories as a table on the page of a cluster. The rows come from one
 * observable list, which is undefined until it has loaded, and that state is kept apart from an
 * empty list throughout. Opening the page starts a refresh, as does the toolbar button. A click on
 * a row shows or hides the details in the panel of the tab, and the page reads the shown chart
 * back from there to mark its row.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import { getClusterItemList } from "#helm/lists/page/contracts.ts";
import {
  AddingOfCustomHelmRepositoryOpenButton,
  showDialogForAddingCustomHelmRepositoryInjectionToken,
} from "#helm/repositories/contracts.ts";
import { Centred } from "#resources/lists/page/centred.tsx";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import {
  kubeListScopeLifecycle,
  kubeListScopeStorageKey,
} from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { itemListHeaderToolbarItemInjectionToken } from "#resources/lists/page/list-tokens.ts";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { RefreshIcon } from "#ui/components/icons/named-icons.tsx";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { Span } from "#ui/elements/elements.ts";
import {
  type HelmChart,
  helmChartsInjectionToken,
  hideHelmChartDetailsPanelInjectionToken,
  selectedHelmChartInjectionToken,
  showHelmChartDetailsPanelInjectionToken,
} from "../contracts.ts";
import { HelmChartIcon } from "./chart-icon.tsx";
import { refreshChartsInjectable } from "./charts.ts";

export const helmChartsScopeLifecycle = kubeListScopeLifecycle;
export const helmChartsScopeStorageKey = kubeListScopeStorageKey;

/**
 * The keys are in lower case because the lookup turns the name of the repository into lower case
 * first, so "Stable" finds `stable`. A name that isn't here gives undefined, and the text keeps
 * its inherited colour.
 */
const colorsOfRepositories: Readonly<Record<string, string>> = {
  stable: getReadableText("var(--helmStableRepo)"),
  incubator: getReadableText("var(--helmIncubatorRepo)"),
};

/**
 * `content` is what a cell draws, and `rawContent` the same value as plain text. The icon has no
 * text, so it has neither that nor a way to sort, and its equal sizes keep it at a width of 40.
 */
const columns: readonly ListColumn<HelmChart>[] = [
  {
    id: "icon",
    size: 40,
    minSize: 40,
    maxSize: 40,
    enableResizing: false,
    enableDragging: false,
    content: (chart) => <HelmChartIcon imageUrl={chart.getIcon()} />,
  },
  {
    id: "name",
    header: "Name",
    enableDragging: false,
    content: (chart) => <span title={chart.getName()}>{chart.getName()}</span>,
    rawContent: (chart) => chart.getName(),
    sortingCallback: (chart) => chart.getName(),
  },
  {
    id: "description",
    header: "Description",
    size: 300,
    content: (chart) => <span title={chart.getDescription()}>{chart.getDescription()}</span>,
    rawContent: (chart) => chart.getDescription(),
  },
  {
    id: "version",
    header: "Version",
    size: 80,
    content: (chart) => chart.getVersion(),
    rawContent: (chart) => chart.getVersion(),
    sortingCallback: (chart) => chart.getVersion(),
  },
  {
    id: "app-version",
    header: "App Version",
    size: 135,
    content: (chart) => chart.getAppVersion(),
    rawContent: (chart) => chart.getAppVersion(),
  },
  {
    id: "repo",
    header: "Repository",
    size: 160,
    content: (chart) => (
      <Span $style={{ color: colorsOfRepositories[chart.getRepository().toLowerCase()] }}>
        {chart.getRepository()}
      </Span>
    ),
    rawContent: (chart) => chart.getRepository(),
    sortingCallback: (chart) => chart.getRepository(),
  },
];

export const helmChartsList = getClusterItemList<HelmChart>({
  id: "helm-charts",
  // The full name identifies a row, and the page compares by it too, so both must go on using the
  // same one.
  getRowId: (chart) => chart.getFullName(),
  items: (di) => {
    const charts = di.inject(helmChartsInjectionToken);

    // The table needs an array, so a list that hasn't loaded is passed as an empty one; `isReady`
    // below tells the two cases apart.
    return computed(() => charts.value.get() ?? []);
  },
  isReady: (di) => {
    const charts = di.inject(helmChartsInjectionToken);

    // Only undefined means not ready. An empty array counts as ready, also when it stems from a
    // failed request.
    return computed(() => charts.value.get() !== undefined);
  },
  columns,
  // The search covers the keywords besides the visible texts, so a chart can match by a word that
  // no column shows. Neither of the two versions is searched.
  getSearchedTexts: (chart) => [
    chart.getName(),
    chart.getDescription(),
    chart.getRepository(),
    ...chart.getKeywords(),
  ],
});

/**
 * The id of the table and the kind of the list are the same value under two names, and toolbar
 * items and columns are attached through this list.
 */
export const helmChartsTableKind = helmChartsList.kind;
export const helmChartsTableId = helmChartsList.kind;
export const helmChartsColumnInjectionToken = helmChartsList.contributables.columnInjectionToken;

const RefreshButton = () => {
  // A click passes `isAskedFor: true`, unlike the refresh on opening the page, so the refresh of
  // the repositories can tell a wish of the user from a routine one.
  const refresh = useInject(refreshChartsInjectable);

  return (
    <ToolbarButton
      Icon={RefreshIcon}
      aria-label="Refresh"
      $tooltip="Look for new charts"
      $onClick={() => refresh({ isAskedFor: true })}
    />
  );
};

/**
 * The token is narrowed to the kind of this list, so the button is contributed to its header and
 * not to those of other lists.
 */
export const refreshChartsToolbarItemInjectable = getInjectable({
  id: "refresh-helm-charts-toolbar-item",
  injectionToken: itemListHeaderToolbarItemInjectionToken.for(helmChartsList.kind),
  instantiate: () => ({ orderNumber: 60, Component: RefreshButton }),
});

/**
 * All hooks stand before the early return for an empty list, as React needs them to run in the
 * same order on every render.
 */
const HelmCharts = observer(({ clusterId, resource, tabId }: KubernetesResourcePageProps) => {
  const charts = useInject(helmChartsInjectionToken).value.get();
  const shown = useInject(selectedHelmChartInjectionToken, tabId).get();
  const show = useInject(showHelmChartDetailsPanelInjectionToken, tabId);
  const hide = useInject(hideHelmChartDetailsPanelInjectionToken, tabId);
  const showAddDialog = useInject(showDialogForAddingCustomHelmRepositoryInjectionToken);
  const refresh = useInject(refreshChartsInjectable);
  // Names are compared and not objects, because each new listing creates its charts afresh. By
  // identity, the open chart would lose its mark after a refresh. With no chart shown, nothing
  // matches.
  const isShown = (chart: HelmChart) => chart.getFullName() === shown?.getFullName();

  // `void` drops the promise, since React would take a returned value for a cleanup function. The
  // list that is already there stays visible meanwhile.
  useEffect(() => void refresh(), [refresh]);

  // An undefined list is still loading and goes on to the table below, so this invitation doesn't
  // flash up before the first answer.
  if (charts?.length === 0) {
    return (
      <Centred>
        <Span>No charts yet. Where do yours come from?</Span>
        <AddingOfCustomHelmRepositoryOpenButton />
      </Centred>
    );
  }

  // A click on the chart whose details are open closes them, and a click on another one replaces
  // them.
  return (
    <ClusterPage clusterId={clusterId} resource={resource} tabId={tabId}>
      <ItemListLayoutV2
        tableId={helmChartsTableId}
        param={{ clusterId, tabId }}
        resizableColumnId="description"
        isDetailsItem={isShown}
        onDetails={(chart) => (isShown(chart) ? hide() : show({ clusterId, chart }))}
        addRemoveButtons={{ addTooltip: "Add Custom Helm Repo", onAdd: showAddDialog }}
      />
    </ClusterPage>
  );
});

export const helmChartsPageInjectable = getInjectable({
  id: "helm-charts-page",
  injectionToken: kubernetesResourceComponentInjectionToken.for("/helm/charts"),
  instantiate: () => HelmCharts,
});
