import { kebabCase } from "es-toolkit";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { clusterHiddenMetricsPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { eventsForObjectForInjectionToken } from "#kube/kinds/event/events-for-object.ts";
import { getStep, isMetricsEmpty, type MetricsMap } from "#metrics/series/contracts.ts";
import { metricsSourceInUseInjectionToken } from "#metrics/sources/contracts.ts";
import {
  type NamespacedMetricsProps,
  namespacedDetailsMetricsInjectionToken,
} from "#resources/details/items/contracts.ts";
import { activeThemeInjectionToken } from "#settings/themes/contracts.ts";
import { type ChartEvent, fromKubeEvents } from "./chart-events.ts";
import { type ChartSets, type SetsDeclaration, toChartSets } from "./chart-sets.ts";
import { MetricsChart } from "./metrics-chart.tsx";
import { metricsViewStateInjectable } from "./view-state.ts";

type MeasuredObject = {
  readonly clusterId: string;
  readonly name: string;
  readonly namespace: string;
};

type Request = (
  object: MeasuredObject,
  params: { readonly range: number; readonly step: number },
) => Promise<Result<MetricsMap>>;

/** Declares the charts in the details of a kind. */
export const getMetricsPanelBunch = ({
  kind,
  sets,
  getRequest,
  useFurtherEvents = () => noEvents,
}: {
  readonly kind: string;
  readonly sets: SetsDeclaration;
  readonly getRequest: (di: Di, clusterId: string) => Request;
  readonly useFurtherEvents?: (props: NamespacedMetricsProps) => readonly ChartEvent[];
}) => {
  const id = `${kebabCase(kind)}-metrics`;

  const metrics = getInjectable({
    id,
    lifecycle: getKeyedSingletonLifecycleForObject<MeasuredObject>()(
      "clusterId",
      "name",
      "namespace",
    )(),
    instantiate: (di, object: MeasuredObject) => {
      const { clusterId, name, namespace } = object;
      const source = di.inject(metricsSourceInUseInjectionToken, clusterId);
      const viewState = di.inject(metricsViewStateInjectable, { clusterId, kind });
      const clock = di.inject(computedMinuteIntervalInjectionToken);
      const theme = di.inject(activeThemeInjectionToken);
      const request = getRequest(di, clusterId);

      return asyncComputed({
        getValueFromObservedPromise: async (): Promise<Result<ChartSets | undefined>> => {
          if (!source.get()) {
            return result.ok({});
          }

          if (viewState.liveUpdate) {
            clock.get();
          }

          const { timeRange } = viewState;
          const { chartCapacityColor } = theme.get().colors;
          const answer = await request(object, { range: timeRange, step: getStep(timeRange) });

          return result.map(answer, (measured) =>
            isMetricsEmpty(measured)
              ? undefined
              : toChartSets(sets, measured, {
                  timeRange,
                  capacityColor: chartCapacityColor,
                  getId: (metric) => `${namespace}/${name}-${metric}`,
                }),
          );
        },
        valueWhenPending: result.ok(undefined),
        betweenUpdates: "show-latest-value",
      });
    },
  });

  const Panel = observer((props: NamespacedMetricsProps) => {
    const { clusterId, name, namespace, uid } = props;
    const { value, pending } = useInject(metrics, { clusterId, name, namespace });
    const getEvents = useInject(eventsForObjectForInjectionToken, { clusterId });

    return (
      <MetricsChart
        clusterId={clusterId}
        value={value.get()}
        isPending={pending.get()}
        events={[...fromKubeEvents(getEvents({ uid }).get()), ...useFurtherEvents(props)]}
        viewState={useInject(metricsViewStateInjectable, { clusterId, kind })}
        tabs={Object.keys(sets)}
      />
    );
  });

  const PanelUnlessHidden = observer((props: NamespacedMetricsProps) =>
    useInject(clusterHiddenMetricsPreferenceInjectionToken, props.clusterId).has(kind) ? null : (
      <Panel {...props} />
    ),
  );

  return getInjectableBunch({
    metrics,
    panel: getInjectable({
      id: `${id}-component`,
      injectionToken: namespacedDetailsMetricsInjectionToken.for(kind),
      instantiate: () => PanelUnlessHidden,
    }),
  });
};

const noEvents: readonly ChartEvent[] = [];
