/*
 * Runs the main and window sides of metrics together against a pretended cluster, and checks which
 * source is chosen and what is asked of the cluster. Each test describes the cluster as a record
 * from paths to answers, waits until the window sees the expected source, and then reads the usage
 * of one pod. The requests are recorded in order, so the tests can also tell what was asked too
 * often or should not have been asked at all. That record and the answers are shared with the
 * running processes, and a test may change the answers on the way.
 */
import { runInAction, when } from "mobx";
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import {
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterIsReadyInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  clusterPrometheusPreferencesInjectionToken,
  metricsSourceUserPreferenceInjectionToken,
} from "#kube/clusters/preferences/contracts.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { metricsServerMainFeature } from "#metrics/metrics-server/main/feature.ts";
import {
  pathPrefixPrometheusSettingInjectionToken,
  useHttpsForRequestsPrometheusSettingInjectionToken,
} from "#metrics/prometheus/contracts.ts";
import { prometheusMainFeature } from "#metrics/prometheus/main/feature.ts";
import { getMetricLastPoints } from "#metrics/series/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { metricsSourceInUseInjectionToken, requestPodMetricsInjectionToken } from "./contracts.ts";
import { metricsProviderMainFeature } from "./main/feature.ts";
import { metricsProviderRendererFeature } from "./page/feature.ts";

const clusterId = "some-cluster";

/**
 * The port matters, since it becomes part of the address through which the service is asked:
 * "operated:9090".
 */
const getService = (namespace: string, name: string, labels = {}) => ({
  metadata: { namespace, name, labels },
  spec: { ports: [{ port: 9090 }] },
});

/** A service without anybody who answers. */
const brokenPrometheus = getService("broken", "prometheus");

/**
 * The name says nothing of Prometheus here, so this service can be recognised by its label alone.
 */
const operated = getService("monitoring", "operated", { "operated-prometheus": "true" });

/** What a cluster answers at each path, and the paths that it was asked for. */
const createCluster = (answers: Record<string, unknown>) => {
  const requests: string[] = [];

  return {
    answers,
    requests,
    // Records the path, followed by the PromQL if there is one, as in "/some/path 1". Other
    // parameters, such as a label selector or the range, are dropped from the record, so listings
    // with different selectors look alike in it. A path without an answer gives a 404 and does not
    // throw.
    fetchJson: async (address: string) => {
      const [path = "", query] = address.split("?");
      const parameters = new URLSearchParams(query);
      requests.push(parameters.has("query") ? `${path} ${parameters.get("query")}` : path);

      return path in answers
        ? result.ok(answers[path])
        : result.error(new JsonApiErrorParsed({}, ["not found"], 404));
    },
  };
};

/**
 * The containers add up to the usage of the pod: 250m is 0.25 cores and 1000000n is 0.001,
 * together 0.251, and 100Mi with 1Mi makes 101Mi.
 */
const metricsServer = {
  "/apis/metrics.k8s.io/v1beta1/namespaces/shop/pods": {
    items: [
      {
        metadata: { name: "web", namespace: "shop" },
        timestamp: "2027-01-01T12:00:00Z",
        containers: [
          { name: "web", usage: { cpu: "250m", memory: "100Mi" } },
          { name: "proxy", usage: { cpu: "1000000n", memory: "1Mi" } },
        ],
      },
    ],
  },
};

/**
 * The path starts after "namespaces/" and includes the proxy part. For the plain query it is
 * enough that the path is known, so an empty object will do, while the range query needs a series,
 * here with 0.5 as its last value.
 */
const getPrometheus = (path: string) => ({
  [`/api/v1/namespaces/${path}/api/v1/query`]: {},
  [`/api/v1/namespaces/${path}/api/v1/query_range`]: {
    status: "success",
    data: { resultType: "matrix", result: [{ metric: {}, values: [[1, "0.5"]] }] },
  },
});

/**
 * Connects a main process and a window, and returns the cluster with the means to wait and to
 * read.
 */
const start = async (answers: Record<string, unknown>) => {
  const cluster = createCluster(answers);

  const { main, window } = await connectClusterProcesses({
    folder: await createTemporaryFolder(),
    main: [metricsProviderMainFeature, metricsServerMainFeature, prometheusMainFeature],
    window: [metricsProviderRendererFeature],
    prepare: (di) => {
      // The substitutes are put in during preparation, so that the features find them from the
      // start and nothing reaches for a real cluster.
      substitute(di, kubeFetchJsonInjectionToken, cluster.fetchJson);
      substitute(di, clusterIsReadyInjectionToken, { get: () => true } as never);
    },
  });
  // With this on, services are listed once at "/api/v1/services" and not namespace by namespace,
  // and the answers of the tests rely on that path.
  runInAction(() => main.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId).set(true));
  const source = window.inject(metricsSourceInUseInjectionToken, clusterId);

  return {
    ...cluster,
    main,
    // The promise resolves once the window sees this source. If it never does, the test runs into
    // its timeout.
    waitForSource: (id: string) => when(() => source.get()?.id === id),
    // Goes the whole way from the window through main to the cluster. Without a container seven
    // metrics are requested at once. A failure is returned as it is, so that tests can look at its
    // error.
    readUsage: async () => {
      const metrics = await window.inject(
        requestPodMetricsInjectionToken,
        clusterId,
      )({
        name: "web",
        namespace: "shop",
        params: { range: 3_600 },
      });

      return metrics.isOk ? getMetricLastPoints(metrics.value) : metrics;
    },
  };
};

it("takes the Metrics Server where no Prometheus answers, and asks it once for all charts", async () => {
  const { waitForSource, readUsage, requests } = await start({
    ...metricsServer,
    "/api/v1/services": { items: [getService("shop", "web"), brokenPrometheus] },
  });
  await waitForSource("metrics-server");

  // 0.251 is 0.25 and 0.001 cores, and the memory is 101Mi in bytes.
  expect(await readUsage()).toEqual({ cpuUsage: 0.251, memoryUsage: 101 * 1_024 ** 2 });
  // The order counts too. Only the service named "prometheus" is tried, with the query "1", and
  // the one named "web" is passed over. Seven metrics are then served by a single request for
  // pods.
  expect(requests).toEqual([
    "/api/v1/services",
    "/api/v1/namespaces/broken/services/prometheus:9090/proxy/api/v1/query 1",
    "/apis/metrics.k8s.io/v1beta1/namespaces/shop/pods",
  ]);
});

it("says what is missing where nobody measures anything", async () => {
  const { waitForSource, readUsage, requests } = await start({ "/api/v1/services": { items: [] } });
  await waitForSource("metrics-server");

  expect(await readUsage()).toMatchObject({
    isOk: false,
    error: {
      message: "This cluster has no Prometheus that answers, and no Metrics Server",
    },
  });
  // Seven metrics are asked for, yet the cluster gets only two requests in all. The failure is
  // therefore shared as well.
  expect(requests).toHaveLength(2);
});

it("asks the Prometheus of the first provider that finds one", async () => {
  const { waitForSource, readUsage, requests } = await start({
    "/api/v1/services": {
      items: [getService("shop", "prometheus"), operated],
    },
    ...getPrometheus("monitoring/services/operated:9090/proxy"),
  });
  await waitForSource("prometheus");

  expect(await readUsage()).toMatchObject({ cpuUsage: 0.5 });
  // Selectors are not part of the record, so this counts every listing of services, whatever it
  // was narrowed to.
  expect(requests.filter((path) => path === "/api/v1/services")).toHaveLength(1);
  // The pod pattern and the grouping come from the window: "web" contains no dot and stays as it
  // is, and "pod, namespace" is the default selector. The condition on the container leaves out
  // series without a container name.
  expect(requests).toContain(
    `/api/v1/namespaces/monitoring/services/operated:9090/proxy/api/v1/query_range sum(rate(container_cpu_usage_seconds_total{pod=~"web",container=~".+", namespace="shop"}[120s])) by (pod, namespace)`,
  );
});

it("keeps to the Prometheus that has been there first, whatever others call theirs", async () => {
  const labels = { "operated-prometheus": "true" };
  // Gives a service an age, by which the listing is sorted.
  const since = (year: number, { metadata, spec }: ReturnType<typeof getService>) => ({
    metadata: { ...metadata, creationTimestamp: `${year}-01-01T00:00:00Z` },
    spec,
  });
  // The stranger has the telling label and comes first in the answer, but dates from 2026, while
  // the one in "monitoring" dates from 2025. Both would answer, so only age can decide between
  // them. The oldest, "web", has neither a telling name nor a label.
  const { waitForSource, requests } = await start({
    "/api/v1/services": {
      items: [
        since(2026, getService("a-stranger", "metrics", labels)),
        since(2025, getService("monitoring", "prometheus")),
        since(2024, getService("shop", "web")),
      ],
    },
    ...getPrometheus("a-stranger/services/metrics:9090/proxy"),
    ...getPrometheus("monitoring/services/prometheus:9090/proxy"),
  });
  await waitForSource("prometheus");

  // The stranger must not even be tried, since any request to it would show its namespace in the
  // path.
  expect(requests.filter((path) => path.includes("a-stranger"))).toEqual([]);
});

it("looks for Prometheus anew after it has stopped to answer", async () => {
  const { waitForSource, readUsage, requests, answers } = await start({
    "/api/v1/services": { items: [operated] },
    ...getPrometheus("monitoring/services/operated:9090/proxy"),
  });
  await waitForSource("prometheus");
  const moved = getService("other", "operated", operated.metadata.labels);
  // This is the very object that the cluster answers from, so the change counts from the next
  // request on.
  answers["/api/v1/services"] = { items: [moved] };
  // Only range queries stop to answer at the old address. The plain query still does, so the loss
  // shows only when metrics are read.
  delete answers["/api/v1/namespaces/monitoring/services/operated:9090/proxy/api/v1/query_range"];
  Object.assign(answers, getPrometheus("other/services/operated:9090/proxy"));

  // This reading meets the address that has gone, and its result does not matter. It is needed so
  // that the failure is noticed before the next reading.
  await readUsage();

  expect(await readUsage()).toMatchObject({ cpuUsage: 0.5 });
  // One listing at the start, and one after the failure.
  expect(requests.filter((path) => path === "/api/v1/services")).toHaveLength(2);
});

it("goes by what the user has said of Prometheus, and of the source", async () => {
  // The only address that answers has https, the port 9443 and the path prefix in it, so it is
  // found only once all three settings are in place.
  const { main, waitForSource, readUsage, requests } = await start({
    ...getPrometheus("mine/services/https:prom:9443/proxy/metrics"),
  });
  const usesHttps = await main.inject(
    useHttpsForRequestsPrometheusSettingInjectionToken,
    clusterId,
  );
  const pathPrefix = await main.inject(pathPrefixPrometheusSettingInjectionToken, clusterId);
  main.inject(clusterPrometheusPreferencesInjectionToken, clusterId).set({
    kind: "helm",
    settings: { namespace: "mine", service: "prom", port: 9443 },
  });
  // The service is known by now, but neither https nor the prefix is, so the address does not
  // answer and the Metrics Server takes its place.
  await waitForSource("metrics-server");
  runInAction(() => usesHttps.set(true));
  runInAction(() => pathPrefix.set("/metrics"));
  await waitForSource("prometheus");

  expect(await readUsage()).toMatchObject({ cpuUsage: 0.5 });
  // Whoever names the service spares the cluster the search for it.
  expect(requests).not.toContain("/api/v1/services");

  // From here on main has no primary source, and it answers by itself without asking the cluster.
  main.inject(metricsSourceUserPreferenceInjectionToken, clusterId).setNone();

  expect(await readUsage()).toMatchObject({ isOk: false, error: "No metrics source" });
});
