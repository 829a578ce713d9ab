/*
 * Makes the metrics panel for a kind of object, as a pair of injectables: one that computes the
 * charts of an object, and one that provides the component showing them. The computation reads the
 * view state, asks for the metrics of the open tab and labels the answer with the range and tab it
 * was made for. The component reads the same view state and shows an answer only if those labels
 * still fit. So choosing a tab or a range in the chart changes the shared state, which leads to a
 * new request and then to new charts.
 */
import { kebabCase } from "es-toolkit";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { createPatientClock } from "#core/utilities/reactive/patient-clock.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { clusterHiddenMetricsPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { eventsForObjectForInjectionToken } from "#kube/kinds/event/events-for-object.ts";
import {
  getStep,
  isMetricsEmpty,
  type MetricsMap,
  type Series,
} from "#metrics/series/contracts.ts";
import {
  metricsSourceInUseInjectionToken,
  type RequestedRange,
} from "#metrics/sources/contracts.ts";
import {
  type NamespacedMetricsProps,
  namespacedDetailsMetricsInjectionToken,
} from "#resources/details/items/contracts.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { type ChartEvent, fromKubeEvents } from "./chart-events.ts";
import { type ChartSets, type SetsDeclaration, toChartSets } from "./chart-sets.ts";
import { MetricsChart } from "./metrics-chart.tsx";
import { type MetricsViewState, metricsViewStateInjectable } from "./view-state.ts";

/**
 * Identifies what is measured, and serves as the key under which its computation is kept.
 */
type MeasuredObject = {
  readonly clusterId: string;
  readonly name: string;
  /** Empty for what has none. */
  readonly namespace: string;
  /** Of a pod. */
  readonly container?: string | undefined;
};

type PanelProps = Omit<NamespacedMetricsProps, "namespace"> &
  Pick<MeasuredObject, "container"> & { readonly namespace?: string };

/**
 * All four fields make up the key, so two containers of one pod have separate charts. A field that
 * is added to the object and used in requests has to be named here too, or objects that differ
 * only in it would share their metrics.
 */
const measuredObjectLifecycle = getKeyedSingletonLifecycleForObject<MeasuredObject>()(
  "clusterId",
  "name",
  "namespace",
  "container",
)();

/** Declares the charts in the details of a kind. */
export const getMetricsPanelBunch = ({
  kind,
  id = `${kebabCase(kind)}-metrics`,
  injectionToken = namespacedDetailsMetricsInjectionToken.for(kind),
  sets,
  getRequest,
  findSeries,
  useFurtherEvents = () => noEvents,
}: {
  /** As the user names it who hides its charts. */
  readonly kind: string;
  readonly id?: string;
  /** For components that are given `PanelProps`. */
  readonly injectionToken?: AnyToken;
  readonly sets: SetsDeclaration;
  /**
   * Called once for each measured object, when its computation is created, so tokens can be
   * injected in the outer function. The inner one runs for each request.
   */
  readonly getRequest: (
    di: Di,
    clusterId: string,
  ) => (object: MeasuredObject, params: RequestedRange) => Promise<Result<MetricsMap>>;
  /** The first one, unless given. */
  readonly findSeries?: (object: MeasuredObject) => (all: readonly Series[]) => Series | undefined;
  readonly useFurtherEvents?: (props: PanelProps) => readonly ChartEvent[];
}) => {
  const metrics = getInjectable({
    id,
    lifecycle: measuredObjectLifecycle,
    maxCacheSize: 100,
    // Runs once per key. The view state is kept per cluster and kind instead, so the objects of a
    // kind share their tab and time range.
    instantiate: (di, object: MeasuredObject) => {
      const { clusterId, name, namespace } = object;
      const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
      const viewState = di.inject(metricsViewStateInjectable, { clusterId, kind });
      const clock = createPatientClock(di.inject(computedMinuteIntervalInjectionToken));
      const theme = di.inject(activeThemeInjectionToken);
      const request = getRequest(di, clusterId);

      return asyncComputed({
        // MobX tracks only what is read synchronously. The view state, the source, the clock and
        // the theme are therefore read before the `await`; a read after it would not cause an
        // update when the value changes.
        getValueFromObservedPromise: async (): Promise<ChartsOfRange> => {
          const { timeRange } = viewState;
          const tab = getShownTab(sets, viewState);

          // Succeeds with no sets, so that the chart explains the lack of a source itself. The
          // range and tab are given all the same, or the panel would take this for an outdated
          // answer.
          if (!source.get()) {
            return { timeRange, tab, charts: result.ok({}) };
          }

          // Reading the clock is what subscribes to its ticks. Without live updates nothing is
          // read, so time alone causes no new request.
          if (viewState.liveUpdate) {
            clock.get();
          }

          // The colour ends up in the datasets, so a change of theme asks for the metrics again.
          const { chartCapacityColor } = theme.get().colors;
          const answer = await clock.waitFor(
            request(object, {
              range: timeRange,
              step: getStep(timeRange),
              queryNames: sets[tab]?.map(([metric]) => metric),
            }),
          );
          const charts = result.map(answer, (measured): ChartSets | undefined =>
            isMetricsEmpty(measured)
              ? undefined
              : toChartSets(sets, measured, {
                  timeRange,
                  capacityColor: chartCapacityColor,
                  // For a pod "web" in "default" this gives "default/web-cpuUsage".
                  getId: (metric) => `${namespace}/${name}-${metric}`,
                  ...(findSeries && { findSeries: findSeries(object) }),
                }),
          );

          // These are the range and tab read before the request, not what the user may have chosen
          // since.
          return { timeRange, tab, charts };
        },
        valueWhenPending: { timeRange: 0, tab: "", charts: result.ok(undefined) },
        betweenUpdates: "show-latest-value",
      });
    },
  });

  const Panel = observer((props: PanelProps) => {
    // The namespace becomes an empty string for objects without one, so that the key has a single
    // form for them.
    const { clusterId, name, namespace = "", container, uid } = props;
    const { value, pending } = useInject(metrics, { clusterId, name, namespace, container });
    const getEvents = useInject(eventsForObjectForInjectionToken, { clusterId });
    const viewState = useInject(metricsViewStateInjectable, { clusterId, kind });
    const { timeRange, tab, charts } = value.get();
    // Has to be found in the same way as in the computation, or the comparison below would fail
    // for a tab that this kind lacks.
    const shownTab = getShownTab(sets, viewState);
    // Those of another range would stand at wrong times.
    const isCurrent = timeRange === viewState.timeRange && tab === shownTab;
    // The latest value stays between updates, so after a switch from CPU to Memory the answer for
    // CPU is still there. It counts as no data until the next one arrives.
    const shown = isCurrent ? charts : result.ok(undefined);
    // Looks only for sets, not for points in them.
    const hasData = shown.isOk && Object.keys(shown.value ?? {}).length > 0;

    // The charts of the pod above have said why. From a further tab, the user has to come back.
    if (
      container !== undefined &&
      !hasData &&
      !pending.get() &&
      shownTab === Object.keys(sets)[0]
    ) {
      return null;
    }

    return (
      <MetricsChart
        $padding="s"
        clusterId={clusterId}
        value={shown}
        isPending={pending.get()}
        events={[...fromKubeEvents(getEvents({ uid }).get()), ...useFurtherEvents(props)]}
        viewState={viewState}
        tabs={Object.keys(sets)}
      />
    );
  });

  // The check is made outside `Panel`, so hidden metrics are never injected by it and cause no
  // requests.
  const PanelUnlessHidden = observer((props: PanelProps) =>
    useInject(clusterHiddenMetricsPreferenceInjectionToken, props.clusterId).has(kind) ? null : (
      <Panel {...props} />
    ),
  );

  // The computation is registered along with the component, since the component injects it.
  return getInjectableBunch({
    metrics,
    panel: getInjectable({
      id: `${id}-component`,
      injectionToken: injectionToken as never,
      instantiate: () => PanelUnlessHidden,
    }),
  });
};

/** Until the user chooses one, all kinds have the same, which not every kind has a set for. */
const getShownTab = (sets: SetsDeclaration, { tab }: MetricsViewState): string =>
  tab in sets ? tab : (Object.keys(sets)[0] ?? "");

/** What was asked for: only what the open tab draws. */
type ChartsOfRange = {
  /**
   * In seconds. It is 0 before the first answer, which fits none of the ranges on offer.
   */
  readonly timeRange: number;
  readonly tab: string;
  readonly charts: Result<ChartSets | undefined>;
};

/**
 * One array for all calls of the default.
 */
const noEvents: readonly ChartEvent[] = [];
