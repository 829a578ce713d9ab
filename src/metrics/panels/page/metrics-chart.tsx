/*
 * Draws the tabs, the toolbar, the chart and the legend for sets of series that the caller has
 * already loaded. The tab, the time range and the switch for events live in the view state that is
 * passed in, whereas the zoom is kept in the component. A change of the view state is seen by
 * whoever computes the sets from it, and the new sets come back as `value`. When there is nothing
 * to draw, the result decides which explanation takes the place of the chart.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, useId, useMemo, useState } from "react";
import { showClusterSettingsTabInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { computedInjectMaybeInjectionToken } from "#core/container/reactive/computed-inject-maybe.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { clusterIsReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { metricsSourceUserPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import {
  metricsSourceInfoInjectionToken,
  metricsSourceInUseInjectionToken,
} from "#metrics/sources/contracts.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { BarChart } from "#ui/components/charts/bar-chart.tsx";
import { OstrelChartLegend } from "#ui/components/charts/chart-legend.tsx";
import { getMaterialIcon, ZoomOutIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Tab, Tabs } from "#ui/components/tabs/tabs.tsx";
import { ToolbarButton, ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import type { ChartEvent } from "./chart-events.ts";
import { getChartOptions, type ZoomedRange } from "./chart-options.ts";
import type { ChartSets } from "./chart-sets.ts";
import { NothingToMeasure } from "./nothing-to-measure.ts";
import type { MetricsViewState } from "./view-state.ts";

const EventIcon = getMaterialIcon("event_note");

/**
 * In seconds. The options for the chart multiply by 1,000, so the last 24 hours become 86,400,000
 * ms and keep their hours on the axis, while 7 days become 604,800,000 ms, which is over the limit
 * of two days, and show days.
 */
const timeRanges = [
  { value: 3_600, label: "Last hour" },
  { value: 6 * 3_600, label: "Last 6 hours" },
  { value: 24 * 3_600, label: "Last 24 hours" },
  { value: 7 * 24 * 3_600, label: "Last 7 days" },
];

/**
 * One array for all renders. A new one each time would count as new data below, and so would
 * recompute the time and the options on each render.
 */
const noDatasets = [] as const;

/** Charts of the same time, of which the user sees one. */
export const MetricsChart = observer(
  ({
    clusterId,
    value,
    isPending,
    events,
    viewState,
    tabs,
    ...props
  }: ComponentProps<typeof Div> & {
    readonly clusterId: string;
    /** Without sets there are no metrics. */
    readonly value: Result<ChartSets | undefined>;
    /**
     * Also true while older data is still shown. The spinner appears only if there is no data as
     * well.
     */
    readonly isPending: boolean;
    /** What has happened meanwhile, if that is known. */
    readonly events?: readonly ChartEvent[] | undefined;
    /**
     * Written to directly from here, so pass the observable object itself and not a copy.
     */
    readonly viewState: MetricsViewState;
    readonly tabs: readonly string[];
  }) => {
    const { timeRange, showEvents } = viewState;
    // Until the user chooses one, all kinds have the same, which not every kind has a set for.
    const tab = tabs.includes(viewState.tab) ? viewState.tab : (tabs[0] ?? "");
    const theme = useInject(activeThemeInjectionToken).get();
    const timeRangeId = useId();
    // Undefined means the whole time range. It outlasts a change of tab, so that the same period
    // can be compared between tabs, but not a change of the time range.
    const [zoom, setZoom] = useState<ZoomedRange>();
    // Falls back to no datasets in three cases: the result is a failure, it has no sets, or it has
    // none for this tab.
    const datasets = (value.isOk && value.value?.[tab]) || noDatasets;
    // Series without points don't count. Two datasets with empty `data` lead to the explanation,
    // not to an empty chart.
    const hasData = datasets.some(({ data }) => data.length > 0);

    // The chart and the legend get this same object, and it changes only along with the datasets.
    const data = useMemo(() => ({ datasets }), [datasets]);
    // New data moves the time on.
    const now = useMemo(() => Date.now(), [datasets, timeRange]);
    // `setZoom` is missing from the dependencies because React keeps state setters the same
    // between renders.
    const options = useMemo(
      () =>
        getChartOptions({
          tab,
          timeRange,
          now,
          events: (showEvents && events) || [],
          zoom,
          onZoom: setZoom,
          theme,
        }),
      [tab, timeRange, now, showEvents, events, zoom, theme],
    );

    // One action for all the changes, so that observers react once, after the last of them.
    // Changing the tab or the time range this way can also start a new request, as the metrics are
    // computed from the same state.
    const change = (changes: Partial<MetricsViewState>) =>
      runInAction(() => Object.assign(viewState, changes));

    // The chart is there as soon as there is data or some is awaited, so an empty chart lies
    // beneath the spinner during the first load. After that, a failure of the kind
    // `NothingToMeasure` shows only its message, because choosing another source wouldn't help.
    // Everything else goes to `NoData`, which can offer the settings.
    return (
      <Div $flex={{ direction: "vertical", gap: "xs" }} {...props}>
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <Tabs $flexChild activeTabId={tab} onChange={(id) => change({ tab: id })}>
            {tabs.map((name) => (
              <Tab key={name} id={name}>
                {name}
              </Tab>
            ))}
          </Tabs>
          {zoom && (
            <ToolbarButton
              Icon={ZoomOutIcon}
              $tooltip="Reset zoom"
              aria-label="Reset zoom"
              $onClick={() => setZoom(undefined)}
            />
          )}
          {events && (
            <ToolbarToggleButton
              Icon={EventIcon}
              active={showEvents}
              $tooltip="Show events"
              aria-label="Show events"
              $onClick={() => change({ showEvents: !showEvents })}
            />
          )}
          <ToolbarSelect
            id={timeRangeId}
            aria-label="Time range"
            options={timeRanges}
            value={timeRange}
            onChange={(option) => {
              // Without an option nothing changes. Otherwise the zoom goes too, since its bounds
              // were picked within the former range and would keep the chart there.
              if (option) {
                change({ timeRange: option.value });
                setZoom(undefined);
              }
            }}
          />
        </Div>
        {value.isOk && <SourceInfo clusterId={clusterId} />}
        <Div $relative $style={{ height: 180 }}>
          {hasData || isPending ? (
            <BarChart
              // Another one each time, for what is remembered of the last scale means nothing for this.
              key={`${tab} ${timeRange}`}
              role="img"
              aria-label={`${tab} over time`}
              data={data}
              timeRange={timeRange}
              options={options}
            />
          ) : !value.isOk && value.error instanceof NothingToMeasure ? (
            <Centred>{value.error.message}</Centred>
          ) : (
            <NoData
              clusterId={clusterId}
              failure={value.isOk ? undefined : formatUnknownError(value.error)}
            />
          )}
          {!hasData && isPending && (
            <Centred $absolute $style={{ inset: 0 }}>
              <Spinner $size="xl" />
            </Centred>
          )}
        </Div>
        <OstrelChartLegend
          $flex={{ wrap: true, gap: "m", horizontalAlign: "center" }}
          $font={{ size: "xs" }}
          data={data}
        />
      </Div>
    );
  },
);

/**
 * The props come last, so a caller can override the layout or add to it, as the spinner does to
 * lie over the chart.
 */
const Centred = (props: ComponentProps<typeof Div>) => (
  <Div
    $flex={{
      direction: "vertical",
      verticalAlign: "center",
      horizontalAlign: "center",
      gap: "xs",
    }}
    $height="full"
    $textAlign="center"
    {...props}
  />
);

/** How sources refuse what they never measure. */
const refusal = "Unsupported query name";

/** Says why there is nothing to see, and leads to where the user can change that. */
const NoData = observer(
  ({
    clusterId,
    failure,
  }: {
    readonly clusterId: string;
    /**
     * Undefined if the request succeeded but brought nothing.
     */
    readonly failure: string | undefined;
  }) => {
    // The order of the checks below matters: without a connection, what is known of the source
    // explains nothing.
    const isReady = useInject(clusterIsReadyInjectionToken, clusterId).get();
    const source = useInject(metricsSourceInUseInjectionToken, clusterId).get();
    const isOff = useInject(metricsSourceUserPreferenceInjectionToken, clusterId).isNone();
    const showSettings = useInjectDeferAwait(showClusterSettingsTabInjectionToken, clusterId);

    if (!isReady) {
      return <Centred>The cluster is not connected</Centred>;
    }

    // No source is in use, yet the preference doesn't turn metrics off, so one may still turn up.
    // Saying that metrics are off would be wrong here.
    if (!source && !isOff) {
      return (
        <Centred>
          <Spinner $size="xl" />
        </Centred>
      );
    }

    const hasNoData = `${source?.label} has no data for this`;

    // The source answered without a failure and simply has nothing, so there is no button to
    // press.
    if (source && failure === undefined) {
      return <Centred>{hasNoData}</Centred>;
    }

    // What remains is a failure, or metrics that are turned off. A failure that starts with the
    // refusal, such as "Unsupported query name: x", is shown as a lack of data, because that is
    // what it means to the user. Other failures are shown in their own words.
    return (
      <Centred>
        {failure?.startsWith(refusal)
          ? hasNoData
          : (failure ?? "Metrics are turned off for this cluster")}
        <Div $flex={{ gap: "xs" }}>
          <PlainButton $onClick={() => showSettings({ sectionId: "metrics" })}>
            Choose a source
          </PlainButton>
          {source && (
            <PlainButton $onClick={() => showSettings({ sectionId: "ostrel-metrics" })}>
              Install Prometheus
            </PlainButton>
          )}
        </Div>
      </Centred>
    );
  },
);

/**
 * Shows what the source in use contributes about itself, if anything.
 */
const SourceInfo = observer(({ clusterId }: { readonly clusterId: string }) => {
  const source = useInject(metricsSourceInUseInjectionToken, clusterId).get();
  const Info = useInject(computedInjectMaybeInjectionToken)(
    metricsSourceInfoInjectionToken.for(source?.id ?? ""),
  ).get();

  // The component comes from whoever registered it for the source, hence the boundary around it.
  return Info ? (
    <ContributionErrorBoundary
      surface="metrics-source-info"
      id={source?.id ?? ""}
      Contribution={Info}
      contributionProps={{ clusterId }}
    />
  ) : null;
});
