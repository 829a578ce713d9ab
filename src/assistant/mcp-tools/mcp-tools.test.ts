import { computed, observable, runInAction } from "mobx";
import { beforeEach, expect, it, type Mock, vi } from "vitest";
import {
  getErrorResult,
  getTextResult,
  type McpToolResult,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { requestClusterActivationInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ClusterRecordStatus,
  clusterRecordStatusInjectionToken,
  clusterRecordsInjectionToken,
} from "#kube/clusters/records/contracts.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { pathPrefixPrometheusSettingInjectionToken } from "#metrics/prometheus/contracts.ts";
import { getPrometheusHandlerDetailsInjectionToken } from "#metrics/prometheus/main/contracts.ts";
import {
  applicationWindowId,
  windowsForMessagingInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { execKubectlForClusterInjectionToken } from "#storage/child-processes/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  mcpDockToolsMainFeature,
  mcpNavigationToolsMainFeature,
  mcpPrometheusToolsFeature,
} from "./main/feature.ts";
import { keepNewestLines } from "./main/keep-newest-lines.ts";

const clusterId = "some-cluster";

let di: Container;
let fetchJson: Mock;
let send: Mock;
let kubectl: Mock;
let activate: Mock;
/**
 * Lives outside the setup and so outlasts a single test, which is why beforeEach empties it. With
 * deep set to false, MobX keeps the window objects as they are and does not make them observable.
 */
const windows = observable.box<readonly object[]>([], { deep: false });

beforeEach(() => {
  di = getMainDiForUnitTesting({
    additionalFeatures: [
      mcpDockToolsMainFeature,
      mcpNavigationToolsMainFeature,
      mcpPrometheusToolsFeature,
    ],
  });
  // Four values are enough to cut a page from the middle and still see that the total counts them
  // all.
  fetchJson = vi.fn(async () => result.ok({ data: ["a", "b", "c", "d"] }));
  // Answers the lookup of a pod: the tests ask for the namespace shop and expect nginx and sidecar
  // to be told as the containers.
  kubectl = vi.fn(async () => "shop nginx sidecar");
  di.override(execKubectlForClusterInjectionToken, async () => kubectl as never);
  send = getOverrideOf(di, sendMessageToChannelInjectionToken);
  activate = getOverrideOf(di, requestClusterActivationInjectionToken);
  substitute(
    di,
    clusterRecordsInjectionToken,
    computed(() => [{ id: clusterId, name: "test" }] as never),
  );
  // The cluster starts out disconnected, so that a tool has to ask for its activation before it
  // can reach Prometheus.
  di.override(clusterRecordStatusInjectionToken, () =>
    computed((): ClusterRecordStatus => "disconnected"),
  );
  di.override(kubeFetchJsonInjectionToken, () => fetchJson as never);
  di.override(
    getPrometheusHandlerDetailsInjectionToken,
    () => async () => result.ok({ prometheusPath: "monitoring/services/web:9090" } as never),
  );
  di.override(pathPrefixPrometheusSettingInjectionToken, async () => observable.box("/prefix"));
  di.register(
    getInjectable({
      id: "some-windows",
      injectionToken: windowsForMessagingInjectionToken,
      // Hands out the shared box itself, so a test can open a window after the container has been
      // built.
      instantiate: () => windows as never,
    }),
  );
  runInAction(() => windows.set([]));
});

/**
 * Input is spread after the cluster id, so a test can name another cluster. An unknown tool name
 * gives undefined and not an exception, so a misspelt name shows up as a failed comparison.
 */
const call = async (name: string, input: object): Promise<McpToolResult | undefined> =>
  di
    .injectMany(mcpToolInjectionToken)
    .find((tool) => tool.name === name)
    ?.handler({ clusterId, ...input } as never, {
      connectionId: "1",
      clientName: "Anna",
      signal: new AbortController().signal,
    });

const prometheus = "/api/v1/namespaces/monitoring/services/web:9090/proxy/prefix/api/v1";

// A row holds the tool, its input, the expected path and, for POST, the expected body. Parameters
// of a GET request are part of the path. The empty time and the empty step check that an empty
// text counts as missing; the day from January 2 to 3 has 86400 seconds, which over 250 points
// gives the step of 346.
it.each([
  ["execute-query", { query: "up", time: "" }, "/query", "query=up"],
  [
    "execute-range-query",
    { query: "up", start: "2027-01-02T00:00:00Z", end: "2027-01-03T00:00:00Z" },
    "/query_range",
    "query=up&start=2027-01-02T00%3A00%3A00Z&end=2027-01-03T00%3A00%3A00Z&step=346",
  ],
  [
    "execute-range-query",
    { query: "up", start: "1000", end: "1010", step: "" },
    "/query_range",
    "query=up&start=1000&end=1010&step=1",
  ],
  ["get-alerts", {}, "/alerts"],
  [
    "get-label-values",
    { labelName: "a/b", match: "{a=1}" },
    "/label/a%2Fb/values?match%5B%5D=%7Ba%3D1%7D",
  ],
  ["get-metric-metadata", { limit: 0 }, "/metadata?limit=0"],
  ["get-targets", {}, "/targets"],
])("asks Prometheus to %s with %j", async (name, input, path, body?: string) => {
  await call(`prometheus-${name}`, input);

  const [[fetchedPath, init]] = fetchJson.mock.calls as [[string, RequestInit | undefined]];
  expect(fetchedPath).toBe(prometheus + path);
  // Without a body both sides are undefined, so the rows for GET also check that none was sent.
  expect(init?.body && String(init.body)).toBe(body);
  expect(activate).toHaveBeenCalledWith({ clusterId });
});

it("gives what Prometheus knows in pages, and tells why it could not be asked", async () => {
  const page = await call("prometheus-list-metrics", { limit: 2, offset: 1 });
  expect(page).toEqual(
    getTextResult(
      JSON.stringify({ metrics: ["b", "c"], total: 4, offset: 1, limit: 2 }, undefined, 2),
    ),
  );

  // A failure to fetch gathers a prefix at each level, and the reason at the end has to survive
  // them.
  fetchJson.mockResolvedValue(result.error(new Error("no such path")));
  expect(await call("prometheus-execute-query", { query: "up" })).toEqual(
    getErrorResult(
      "Prometheus query failed: Error: Prometheus request failed: Error: no such path",
    ),
  );

  // When Prometheus itself answers with an error, its own words are expected and not the general
  // "Bad Request", since they tell the client what to mend in the query.
  const answer = { status: "error", error: "unclosed left brace" };
  fetchJson.mockResolvedValue(result.error(new JsonApiErrorParsed(answer, ["Bad Request"], 400)));
  expect(await call("prometheus-execute-query", { query: "up{" })).toEqual(
    getErrorResult(
      "Prometheus query failed: Error: Prometheus request failed: unclosed left brace",
    ),
  );

  // The fetch would still fail as set above, so getting the text about the connection shows that
  // activation comes first.
  activate.mockRejectedValue(new Error("gone"));
  expect(await call("prometheus-get-alerts", {})).toEqual(
    getErrorResult('Failed to connect to cluster "test": Error: gone'),
  );
});

it("puts something in front of the user only where there is a window", async () => {
  const pod = { podName: "web", namespace: "shop", containerName: "nginx" };
  const noWindow = getErrorResult("The application window of Ostrel is not open.");

  // No window is open yet, and still the cluster is what is complained of: an unknown cluster is
  // told before a missing window.
  expect(await call("open-logs", { ...pod, clusterId: "other" })).toEqual(
    getErrorResult("Cluster not found: other"),
  );
  expect(await call("open-logs", pod)).toEqual(noWindow);
  expect(await call("show-resource-tab", { resourceType: "pods" })).toEqual(noWindow);
  expect(send).not.toHaveBeenCalled();

  // A window counts here with the id of the application window and a page connected to it.
  runInAction(() =>
    windows.set([{ id: applicationWindowId, window: { connectedPage: computed(() => ({})) } }]),
  );
  // One of the three names is empty, so a local shell is expected, and the message sent holds none
  // of the names.
  expect(await call("open-terminal", { ...pod, containerName: "" })).toEqual(
    getTextResult(`Opened terminal (local shell) in cluster ${clusterId}`),
  );
  expect(send).toHaveBeenLastCalledWith({ id: "open-terminal" }, { clusterId });
  expect(await call("open-terminal", pod)).toEqual(
    getTextResult(`Opened terminal (pod web/nginx) in cluster ${clusterId}`),
  );
  expect(send).toHaveBeenLastCalledWith({ id: "open-terminal" }, { clusterId, ...pod });

  // Forgets the two messages sent so far, so that the check at the end speaks just of the refusals
  // that follow.
  send.mockClear();
  const other = { ...pod, containerName: "envoy" };
  expect(await call("open-terminal", other)).toEqual(
    getErrorResult(
      'Nothing was opened: The pod "web" has no container "envoy", but nginx, sidecar.',
    ),
  );
  // The container name is missing. An error is expected, and the last check makes sure that the
  // command did not go to some other shell.
  const command = { command: "rm -r cache", podName: "web", namespace: "shop" };
  expect(await call("send-terminal-command", command)).toMatchObject({ isError: true });
  kubectl.mockRejectedValue(new Error('pods "web" not found'));
  expect(await call("open-logs", pod)).toEqual(
    getErrorResult('Nothing was opened: pods "web" not found'),
  );
  expect(send).not.toHaveBeenCalled();
});

it("gives the newest lines of a long log", () => {
  // The euro sign takes three bytes in UTF-8, so bytes and characters differ. The lines come to
  // 138889 bytes, or 136 KB, but to just 118889 characters, so the size in the notice shows that
  // bytes are counted.
  const lines = Array.from({ length: 10_000 }, (_, index) => `line ${index} €`);
  const log = lines.join("\n");
  const kept = keepNewestLines(log);

  // The log has to start with a whole line, not with the rest of one that was cut, and to end with
  // the newest line before the notice.
  expect(kept).toMatch(/^line \d+ €\n.*line 9999 €\n\n\[OUTPUT TRUNCATED — 136 KB exceeds 64 KB/s);
  // The notice counts towards the limit as well, since the whole returned text is measured.
  expect(Buffer.byteLength(kept)).toBeLessThanOrEqual(64 * 1024);
  expect(keepNewestLines("one\ntwo")).toBe("one\ntwo");
});
