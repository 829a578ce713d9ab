/*
 * Defines the tools that let an MCP client read from the Prometheus of a cluster: queries, alerts,
 * label values, metric names, metadata and scrape targets. Each tool is a description for
 * getPrometheusToolInjectable: a path, a method, the parameters made from the input, and the start
 * of the error text. Where a formatResponse is given, the answer is cut into a page here, after
 * Prometheus has sent the whole list. The tools share no changing state, so they can be called in
 * any order.
 */
import * as z from "zod";
import type { McpToolResult } from "#assistant/mcp-server/contracts.ts";
import {
  getJsonResult,
  getPrometheusToolInjectable,
  type PrometheusResponse,
} from "./ask-prometheus.ts";
import { optionalText, text } from "./call-clusters.ts";

/**
 * One schema for the whole group, so that the tools describe this argument alike.
 */
const clusterId = text("The ID of the cluster to query Prometheus on.");

/**
 * Sets no default in the schema: a missing number stays undefined, and the code that uses it fills
 * in the default.
 */
const optionalNumber = (description: string) => z.number().optional().describe(description);

export const mcpExecuteQueryToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-execute-query",
  description:
    "Execute an instant PromQL query against Prometheus for a connected cluster. Returns the current value of the query expression.",
  truncationHint:
    "Add label matchers to your PromQL query to reduce the number of series returned.",
  inputSchema: {
    clusterId,
    query: text("The PromQL query expression to evaluate."),
    time: optionalText("Evaluation timestamp (RFC3339 or Unix). Defaults to current server time."),
  },
  getPath: () => "/api/v1/query",
  method: "POST",
  // With POST these travel in the request body, such as query=up, so a long expression does not
  // lengthen the URL. An empty time is left out like a missing one, and Prometheus then evaluates
  // at its own current time.
  getParams: ({ query, time }) => ({ query, time }),
  errorPrefix: "Prometheus query failed",
});

/**
 * Takes both forms of time that the range tool accepts. What Number can read counts as Unix
 * seconds, so "1000" gives 1000; other text goes through Date.parse, whose milliseconds are
 * divided by 1000. Text that neither can read gives NaN, which passes through Math.max in
 * getUsualStep and ends there as a step of 60.
 */
const toSeconds = (time: string) =>
  Number.isNaN(Number(time)) ? Date.parse(time) / 1000 : Number(time);

/** In seconds, so that a time has about as many points as a chart. Prometheus itself asks for a step. */
const getUsualStep = (start: string, end: string): string =>
  String(Math.max(1, Math.ceil((toSeconds(end) - toSeconds(start)) / 250)) || 60);

export const mcpExecuteRangeQueryToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-execute-range-query",
  description:
    "Execute a range PromQL query against Prometheus for a connected cluster. Returns time-series data over a time range.",
  truncationHint:
    "Shorten the time range, increase the step interval, or add label matchers to reduce the number of data points.",
  inputSchema: {
    clusterId,
    query: text("The PromQL query expression to evaluate."),
    start: text("Start timestamp (RFC3339 or Unix)."),
    end: text("End timestamp (RFC3339 or Unix)."),
    step: optionalText(
      "Query resolution step width (duration format, e.g. '15s', '1m'). Defaults to Prometheus auto.",
    ),
  },
  getPath: () => "/api/v1/query_range",
  method: "POST",
  // The step is worked out when the client gives none or an empty one. One day is 86400 seconds;
  // divided by 250 that is 345.6, rounded up to 346. Ten seconds give 0.04, rounded up to 1, and
  // an end before the start gives 1 as well.
  getParams: ({ query, start, end, step }) => ({
    query,
    start,
    end,
    step: step || getUsualStep(start, end),
  }),
  errorPrefix: "Prometheus range query failed",
});

export const mcpGetAlertsToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-get-alerts",
  description:
    "Get currently firing alerts from Prometheus for a connected cluster. Useful for instant cluster health diagnosis without needing to write PromQL.",
  truncationHint:
    "There are many firing alerts. Query specific alert names or labels to narrow results.",
  inputSchema: { clusterId },
  getPath: () => "/api/v1/alerts",
  method: "GET",
  getParams: () => ({}),
  errorPrefix: "Failed to get Prometheus alerts",
});

/**
 * The data of a response has no checked type. Anything but an array counts as an empty list, so
 * that slice and length can be used on the outcome.
 */
const toList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/**
 * Undefined is allowed explicitly because an optional schema field can yield it; the defaults in a
 * destructuring apply to it as well.
 */
type Page = { readonly limit?: number | undefined; readonly offset?: number | undefined };

/** Gives a page of the values that Prometheus knows, under a name that tells what they are. */
const getPageOfValues = (
  name: string,
  { data }: PrometheusResponse,
  { limit = 500, offset = 0 }: Page,
  more: object = {},
): McpToolResult => {
  const values = toList(data);

  // The fields of more come first, so a paging field wins over one of the same name. From a, b, c,
  // d, an offset of 1 and a limit of 2 give b and c with a total of 4. An offset past the end
  // gives an empty page, and the total still tells how many values there are.
  return getJsonResult({
    ...more,
    [name]: values.slice(offset, offset + limit),
    total: values.length,
    offset,
    limit,
  });
};

export const mcpGetLabelValuesToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-get-label-values",
  description:
    "Get all values for a specific label from Prometheus for a connected cluster. Useful for discovering available namespaces, pods, jobs, and other label dimensions before writing queries.",
  truncationHint: "Use the match[] parameter to filter by series selector, or reduce the limit.",
  inputSchema: {
    clusterId,
    labelName: text("The label name to get values for (e.g. 'namespace', 'pod', 'job')."),
    match: optionalText(
      `Optional series selector to restrict label values (e.g. '{job="prometheus"}').`,
    ),
    limit: optionalNumber("Maximum number of values to return. Defaults to 500."),
    offset: optionalNumber("Number of values to skip for pagination. Defaults to 0."),
  },
  // Encoding keeps the label name within one path segment: a/b becomes a%2Fb and not two segments.
  getPath: ({ labelName }) => `/api/v1/label/${encodeURIComponent(labelName)}/values`,
  method: "GET",
  // The limit and the offset are not sent. Prometheus answers with every matching value, and the
  // page is cut in formatResponse.
  getParams: ({ match }) => ({ "match[]": match }),
  errorPrefix: "Failed to get label values",
  formatResponse: (response, input) =>
    getPageOfValues("values", response, input, { labelName: input.labelName }),
});

export const mcpGetMetricMetadataToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-get-metric-metadata",
  description:
    "Get metadata (type, help text, unit) for metrics from Prometheus. Useful for understanding what a metric measures.",
  truncationHint: "Specify a metric name to get metadata for a single metric, or reduce the limit.",
  inputSchema: {
    clusterId,
    metric: optionalText("Optional metric name to filter metadata for a specific metric."),
    limit: optionalNumber("Maximum number of metrics to return metadata for."),
  },
  getPath: () => "/api/v1/metadata",
  method: "GET",
  // Here the limit does go to Prometheus, and nothing is cut afterwards. A limit of 0 is sent as
  // "0", since the optional call skips just a missing one.
  getParams: ({ metric, limit }) => ({ metric, limit: limit?.toString() }),
  errorPrefix: "Failed to get Prometheus metric metadata",
});

type Targets = { readonly activeTargets?: unknown; readonly droppedTargets?: unknown };

export const mcpGetTargetsToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-get-targets",
  description:
    "Get the current Prometheus scrape targets and their status for a connected cluster. Useful for diagnosing monitoring coverage and scrape failures.",
  truncationHint: "Filter by state ('active' or 'dropped') and reduce the limit to narrow results.",
  inputSchema: {
    clusterId,
    state: z
      .enum(["active", "dropped", "any"])
      .optional()
      .describe("Filter targets by state. Defaults to 'any' (all targets)."),
    limit: optionalNumber("Maximum number of targets to return per state. Defaults to 50."),
    offset: optionalNumber("Number of targets to skip for pagination. Defaults to 0."),
  },
  getPath: () => "/api/v1/targets",
  method: "GET",
  getParams: ({ state }) => ({ state }),
  errorPrefix: "Failed to get Prometheus targets",
  // The same offset and limit cut both lists separately, so the defaults give up to 50 active and
  // 50 dropped targets. Once the offset is past the shorter list, that part is empty while the
  // other goes on; the two totals tell when to stop.
  formatResponse: ({ data }, { limit = 50, offset = 0 }) => {
    const { activeTargets, droppedTargets } = (data ?? {}) as Targets;
    const active = toList(activeTargets);
    const dropped = toList(droppedTargets);

    return getJsonResult({
      activeTargets: active.slice(offset, offset + limit),
      activeTargetsTotal: active.length,
      droppedTargets: dropped.slice(offset, offset + limit),
      droppedTargetsTotal: dropped.length,
      offset,
      limit,
    });
  },
});

export const mcpListMetricsToolInjectable = getPrometheusToolInjectable({
  name: "prometheus-list-metrics",
  description:
    "List available metric names from Prometheus for a connected cluster. Supports optional filtering by match[] selector and client-side pagination.",
  truncationHint: "Use the match[] parameter to filter by series selector, or reduce the limit.",
  inputSchema: {
    clusterId,
    match: optionalText(`Optional series selector to filter metrics (e.g. '{job="prometheus"}').`),
    limit: optionalNumber("Maximum number of metric names to return. Defaults to 500."),
    offset: optionalNumber("Number of metric names to skip for pagination. Defaults to 0."),
  },
  // Prometheus keeps the name of a metric in the label __name__, so the values of that label are
  // the metric names, and the answer is a plain list that getPageOfValues can cut.
  getPath: () => "/api/v1/label/__name__/values",
  method: "GET",
  getParams: ({ match }) => ({ "match[]": match }),
  errorPrefix: "Failed to list Prometheus metrics",
  formatResponse: (response, input) => getPageOfValues("metrics", response, input),
});
