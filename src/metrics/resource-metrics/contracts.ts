import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import {
  getSubscribableInjectableBunch,
  type PushingSource,
  type Subscribable,
} from "#core/subscribables/contracts.ts";
import type {
  KubeResource,
  KubeResourceKind,
  KubernetesApiVersion,
} from "#kube/kind-registry/contracts.ts";

// Metrics that a feature or an extension declares of a kind, and questions of their own to Prometheus

export type PrometheusSeries = {
  readonly metric: Readonly<Record<string, string>>;
  /** Times in seconds, and values as Prometheus writes them: "NaN" and "+Inf" among them. */
  readonly values: readonly (readonly [time: number, value: string])[];
};

/** In whole seconds since the epoch. */
export type QueriedRange = { readonly start: number; readonly end: number; readonly step: number };

export type QueryPrometheusRange = (
  clusterId: string,
  query: string,
  range: QueriedRange,
) => Promise<readonly PrometheusSeries[]>;

/** Rejects where there is no Prometheus, or where it refuses the query. */
export const queryPrometheusRangeInjectionToken =
  getServiceInjectionToken<QueryPrometheusRange>("query-prometheus-range");

export const prometheusIsConfiguredInjectionToken = getServiceInjectionToken<
  (clusterId: string) => Subscribable<boolean>
>("prometheus-is-configured");

const escapes: Readonly<Record<string, string>> = { "\\": "\\\\", '"': '\\"', "\n": "\\n" };

/** A text that can't end before its end. */
export const promQlLabelValue = (value: unknown): string =>
  `"${String(value).replace(/[\\"\n]/g, (character) => escapes[character] ?? character)}"`;

/** Writes a query, whatever the names in it are: promQl`up{pod=${pod.metadata.name}} > ${1}` */
export const promQl = (
  texts: TemplateStringsArray,
  ...values: readonly (string | number)[]
): string =>
  String.raw(
    { raw: texts },
    ...values.map((value) => (typeof value === "number" ? String(value) : promQlLabelValue(value))),
  );

export type WriteResourceQuery = (resource: KubeResource) => string;

type SeriesOfResource = {
  readonly kind: KubeResourceKind;
  readonly apiVersion: KubernetesApiVersion;
  readonly clusterId: string;
  readonly namespace: string;
  readonly name: string;
  readonly rangeSeconds: number;
  readonly query: WriteResourceQuery;
};

/** Follows a resource, and asks for the metric that is written from it. */
export const kubeResourceMetricSeriesSourceInjectionToken = getServiceInjectionToken<
  (series: SeriesOfResource) => PushingSource<readonly PrometheusSeries[]>
>("kube-resource-metric-series-source");

export type KubeResourceMetric = {
  readonly id: string;
  readonly title: string;
  /** Names the values: "seconds" */
  readonly unit: string;
  readonly orderNumber: number;
  /** The namespace is empty for what has none. */
  readonly series: (
    clusterId: string,
    namespace: string,
    name: string,
    rangeSeconds: number,
  ) => Subscribable<readonly PrometheusSeries[]>;
};

/** `kubeResourceMetricInjectionToken.for(kind).for(apiVersion)` */
export const kubeResourceMetricInjectionToken = getInjectionToken2<() => KubeResourceMetric>({
  id: "kube-resource-metric",
  cardinality: "zero-or-many",
})();

/**
 * Declares a metric of a kind:
 *
 *     export const certificateExpiry = getKubeResourceMetricInjectableBunch({
 *       id: "certificate-expiry",
 *       kind: certificateKind,
 *       apiVersion: certificateApiVersion,
 *       title: { instantiate: () => () => "Valid for" },
 *       unit: "seconds",
 *       orderNumber: 10,
 *       query: { instantiate: () => () => ({ metadata }) => promQl`…{name=${metadata.name}}` },
 *     });
 */
export const getKubeResourceMetricInjectableBunch = ({
  id,
  kind,
  apiVersion,
  unit,
  orderNumber,
  title,
  query,
}: Pick<SeriesOfResource, "kind" | "apiVersion"> &
  Pick<KubeResourceMetric, "id" | "unit" | "orderNumber"> & {
    readonly title: Instantiable<() => string>;
    readonly query: Instantiable<() => WriteResourceQuery>;
  }) => {
  const ownId = `kube-resource-metric-${id}`;
  const titleInjectable = getInjectableForInstantiable(`${ownId}-title`, title);
  const queryInjectable = getInjectableForInstantiable(`${ownId}-query`, query);

  const { subscribable, _private } = getSubscribableInjectableBunch<
    readonly PrometheusSeries[],
    [clusterId: string, namespace: string, name: string, rangeSeconds: number]
  >()({
    id: ownId,
    source: {
      consumptions: [kubeResourceMetricSeriesSourceInjectionToken],
      instantiate: (di) => {
        const getSeriesSource = di.inject(kubeResourceMetricSeriesSourceInjectionToken);
        const getQuery = di.inject(queryInjectable);

        return () => (clusterId, namespace, name, rangeSeconds) =>
          getSeriesSource()({
            kind,
            apiVersion,
            clusterId,
            namespace,
            name,
            rangeSeconds,
            query: getQuery(),
          });
      },
    },
  });

  return getInjectableBunch({
    metric: getInjectable2<() => KubeResourceMetric, () => KubeResourceMetric, readonly AnyToken[]>(
      {
        id: `${ownId}-${kind}-${apiVersion}`,
        injectionToken: kubeResourceMetricInjectionToken.for(kind).for(apiVersion),
        instantiate: (di) => {
          const getTitle = di.inject(titleInjectable);
          const series = di.inject(subscribable);

          return () => ({ id, unit, orderNumber, title: getTitle(), series });
        },
      },
    ),
    series: subscribable,
    _private: getInjectableBunch({
      title: titleInjectable,
      query: queryInjectable,
      source: _private.source,
    }),
  });
};
