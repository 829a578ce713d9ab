/*
 * Fetches the usage of pods and nodes from the metrics API of a cluster, turns it into numbers and
 * adds it to one history for pods and one for nodes. Requests for the same resource within ten
 * seconds share a promise. The histories are filled when an answer arrives, so callers await
 * `ofPods` or `ofNodes` before they read them.
 */
import { flow } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { createHistory, type Measurement } from "./history.ts";

type Usage = { readonly cpu: string; readonly memory: string };

type Measured = {
  readonly metadata: { readonly name: string; readonly namespace?: string };
};
type MeasuredPod = Measured & {
  readonly containers: readonly { readonly name: string; readonly usage: Usage }[];
};
type MeasuredNode = Measured & { readonly usage: Usage };

/**
 * A quantity that gives no number counts as 0, which keeps later sums usable. "250m" of CPU
 * becomes 0.25 cores, and "64Mi" of memory becomes 67108864 bytes.
 */
const toMeasurement = ({ cpu, memory }: Usage, labels: Measurement["labels"]): Measurement => ({
  labels,
  cpu: quantityToNumber(cpu) ?? 0,
  memory: quantityToNumber(memory) ?? 0,
});

/**
 * Gives one measurement for each container, not for each pod. The history joins the label values
 * into its key, here "api-0/web/nginx", so together they must identify a container and keep their
 * order.
 */
const readPods = (items: readonly MeasuredPod[]) =>
  items.flatMap((pod) =>
    pod.containers.map(({ name, usage }) =>
      toMeasurement(usage, {
        pod: pod.metadata.name,
        namespace: pod.metadata.namespace ?? "",
        container: name,
      }),
    ),
  );

const readNodes = (items: readonly MeasuredNode[]) =>
  items.map((node) => toMeasurement(node.usage, { node: node.metadata.name }));

/** Says what is missing, as nobody is asked who has the metrics after this one. */
const explain = (error: Error) =>
  error instanceof JsonApiErrorParsed && [404, 503].includes(error.code ?? 0)
    ? new Error("This cluster has no Prometheus that answers, and no Metrics Server")
    : error;

/** In milliseconds. The server measures less often than that. */
const freshness = 10_000;

type Measurements = Promise<Result<readonly Measurement[]>>;

/**
 * The measurements of the Metrics Server of a cluster. All charts that are drawn at once share a request. The
 * server itself forgets, so what it has said is remembered here.
 */
export const measurementsInjectable = getInjectable({
  id: "metrics-server-measurements",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(kubeFetchJsonInjectionToken, clusterId);
    // Keyed by the resource path: "pods" and "namespaces/web/pods" are separate entries with
    // separate requests.
    const latest = new Map<
      string,
      { readonly time: number; readonly measurements: Measurements }
    >();

    // Answers for single namespaces and for the whole cluster end up in this same history, so
    // readers have to filter by namespace.
    const historyOfPods = createHistory();
    const historyOfNodes = createHistory();

    const read = <Item>(
      resource: string,
      history: ReturnType<typeof createHistory>,
      toMeasurements: (items: readonly Item[]) => readonly Measurement[],
    ): Measurements => {
      const now = Date.now();

      // Clears outdated entries of every resource, not just the one asked for, so namespaces that
      // nobody asks for again don't pile up.
      for (const [other, { time }] of latest) {
        if (now - time >= freshness) {
          latest.delete(other);
        }
      }

      const known = latest.get(resource);

      // The entry may still be under way, or may have failed: an error is shared for the same ten
      // seconds as a good answer.
      if (known) {
        return known.measurements;
      }

      const measurements = fetchJson(`/apis/metrics.k8s.io/v1beta1/${resource}`).then(
        flow(
          result.mapError(explain),
          result.map((list) => {
            // Only a good answer reaches the history. Within the same minute, a newer measurement
            // of a container replaces the earlier one.
            const measured = toMeasurements((list as { readonly items: readonly Item[] }).items);
            history.add(measured);

            return measured;
          }),
        ),
      );
      // Stored before the answer is there, so that callers in the meantime join this request. The
      // ten seconds count from the asking.
      latest.set(resource, { time: now, measurements });

      return measurements;
    };

    return {
      /** Of all namespaces, unless one is given. */
      ofPods: (namespace?: string) =>
        read(namespace ? `namespaces/${namespace}/pods` : "pods", historyOfPods, readPods),
      ofNodes: () => read("nodes", historyOfNodes, readNodes),
      historyOfPods,
      historyOfNodes,
    };
  },
});
