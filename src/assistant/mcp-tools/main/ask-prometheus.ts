/*
 * Builds MCP tools that send one request to the Prometheus of a cluster and turn its answer into a
 * tool result. A tool is described by its path, parameters and texts; the shared handler finds the
 * cluster, connects it, drops empty parameters, has the fetch function ask through the Kubernetes
 * API server, and formats what comes back. Failures travel from the fetch function as results, not
 * as exceptions, and the handler puts the tool's own prefix before them. The handler logs and
 * counts the outcome.
 */
import type * as z from "zod";
import {
  getErrorResult,
  getTextResult,
  type McpTool,
  type McpToolResult,
  mcpToolInjectionToken,
} from "#assistant/mcp-server/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty } from "#core/utilities/values/guards.ts";
import { JsonApiErrorParsed } from "#kube/api/json-api.ts";
import { kubeFetchJsonInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { pathPrefixPrometheusSettingInjectionToken } from "#metrics/prometheus/contracts.ts";
import { getPrometheusHandlerDetailsInjectionToken } from "#metrics/prometheus/main/contracts.ts";
import {
  ensureConnectedInjectable,
  findClusterInjectable,
  tellOfCallInjectable,
} from "./call-clusters.ts";

type Parameters = Readonly<Record<string, string>>;

/** An answer of the HTTP API of Prometheus. */
export type PrometheusResponse = { readonly data?: unknown };

/** Prometheus says in its answer what is wrong with a query. */
const getReason = (error: Error): unknown =>
  error instanceof JsonApiErrorParsed &&
  isObject(error.error) &&
  hasStringProperty(error.error, "error")
    ? error.error.error
    : error;

/** Asks the Prometheus of a cluster by way of the API server, and gives its answer whole. */
export const mcpPrometheusFetchInjectable = make(
  "mcp-prometheus-fetch",
  (di) =>
    async ({
      clusterId,
      apiPath,
      method = "GET",
      params,
    }: {
      readonly clusterId: string;
      readonly apiPath: string;
      readonly method?: "GET" | "POST";
      readonly params?: Parameters;
    }): Promise<Result<{ readonly data: PrometheusResponse }, Error>> => {
      // The details say where in the cluster Prometheus is served. They come first because the
      // path below is built from them; when they can't be had, no request is made.
      const getDetails = di.inject(getPrometheusHandlerDetailsInjectionToken, clusterId);
      const details = await getDetails({ signal: new AbortController().signal });

      if (!details.isOk) {
        const { error } = details;

        return result.error(
          new Error(
            `Prometheus is not configured for this cluster: ${error instanceof Error ? error.message : error}`,
          ),
        );
      }

      // The setting is awaited, then read once without being tracked, so a later change of the
      // prefix counts from the next call on.
      const prefix = asNonReactive(
        await di.inject(pathPrefixPrometheusSettingInjectionToken, clusterId),
      );
      // With prometheusPath "monitoring/services/prometheus:9090", prefix "/prom" and apiPath
      // "/api/v1/query", the path ends in
      // "/monitoring/services/prometheus:9090/proxy/prom/api/v1/query". Nothing puts slashes
      // between the last parts, so a prefix has to be empty or bring its own leading slash.
      const path = `/api/v1/namespaces/${details.value.prometheusPath}/proxy${prefix}${apiPath}`;
      // This encodes the values, and is empty when no params are given; its size then decides
      // below whether a body or a question mark is sent at all.
      const form = new URLSearchParams(params);
      const fetchJson = di.inject(kubeFetchJsonInjectionToken, clusterId);
      // The same form travels as the body of a POST but in the URL of a GET: { query: "up" }
      // becomes "?query=up" there. POST suits queries that would make a URL too long.
      const answer = await (method === "POST"
        ? fetchJson(path, { method, ...(form.size > 0 && { body: form }) })
        : fetchJson(form.size > 0 ? `${path}?${form}` : path));

      if (!answer.isOk) {
        // Where the API error carries a text from Prometheus, that text alone is reported;
        // otherwise the error itself is, which puts its name before the message.
        const reason = getReason(answer.error);
        di.inject(logErrorInjectionToken)(
          `[MCP] prometheus-fetch: request failed for ${apiPath}: ${reason}`,
        );

        return result.error(new Error(`Prometheus request failed: ${reason}`));
      }

      // The cast checks nothing at run time, which is why the data of a response is typed as
      // unknown and optional: whoever formats it has to test its form.
      return result.ok({ data: answer.value as PrometheusResponse });
    },
);

/**
 * Each tool must take a clusterId, because the shared handler finds and connects the cluster by
 * it.
 */
type ShapeWithCluster = z.ZodRawShape & { readonly clusterId: z.ZodString };

/**
 * What sets one Prometheus tool apart from another. The types of getPath, getParams and
 * formatResponse follow from inputSchema, so changing the schema makes the compiler check all
 * three.
 */
type PrometheusTool<Shape extends ShapeWithCluster, Input = z.output<z.ZodObject<Shape>>> = {
  readonly name: string;
  readonly description: string;
  readonly truncationHint: string;
  readonly inputSchema: Shape;
  readonly method: "GET" | "POST";
  readonly getPath: (input: Input) => string;
  /** Those that are left out or empty are not sent. */
  readonly getParams: (input: Input) => Readonly<Record<string, string | undefined>>;
  /** Says what has failed, before why. */
  readonly errorPrefix: string;
  /** The whole response, unless given. */
  readonly formatResponse?: (response: PrometheusResponse, input: Input) => McpToolResult;
};

/**
 * Also serves as the default formatResponse, where it is handed the input as a second argument and
 * ignores it.
 */
export const getJsonResult = (value: unknown) => getTextResult(JSON.stringify(value, undefined, 2));

/** A tool that asks the Prometheus of a cluster. */
export const getPrometheusToolInjectable = <Shape extends ShapeWithCluster>({
  method,
  getPath,
  getParams,
  errorPrefix,
  formatResponse = getJsonResult,
  ...tool
}: PrometheusTool<Shape>) =>
  getInjectable({
    id: `mcp-tool-${tool.name}`,
    injectionToken: mcpToolInjectionToken,
    // The fields left in the rest object, such as name and inputSchema, are passed on as they are.
    // Those taken out by name above serve the handler alone.
    instantiate: (di): McpTool => ({
      ...tool,
      handler: async (input: z.output<z.ZodObject<Shape>> & { readonly clusterId: string }) => {
        const { clusterId } = input;
        const logInfo = di.inject(logInfoInjectionToken);
        const logError = di.inject(logErrorInjectionToken);
        // Called once on each way out that the handler itself provides: an unknown cluster, a
        // failed connection, a failed request and a success. A new early return needs its own
        // call.
        const count = (success: boolean) =>
          di.inject(tellOfCallInjectable)({ tool: tool.name, success });

        logInfo(`[MCP] ${tool.name}: called on cluster ${clusterId}`);
        const cluster = di.inject(findClusterInjectable)(clusterId);

        if (!cluster) {
          logError(`[MCP] ${tool.name}: cluster not found: ${clusterId}`);
          count(false);

          return getErrorResult(`Cluster not found: ${clusterId}`);
        }

        try {
          // The request goes through the API server of the cluster, so the connection has to stand
          // before anything is fetched. A rejection becomes an error result here.
          await di.inject(ensureConnectedInjectable)(clusterId);
        } catch (error) {
          count(false);

          return getErrorResult(`Failed to connect to cluster "${cluster.name}": ${error}`);
        }

        // Values are tested for truth, so { query: "up", time: "", step: undefined } becomes {
        // query: "up" }. The string "0" is kept, as it is not empty.
        const params = Object.fromEntries(
          Object.entries(getParams(input)).flatMap(([name, value]) =>
            value ? [[name, value]] : [],
          ),
        );
        const answer = await di.inject(mcpPrometheusFetchInjectable)({
          clusterId,
          apiPath: getPath(input),
          method,
          params,
        });

        if (!answer.isOk) {
          logError(`[MCP] ${tool.name}: failed on cluster ${clusterId}: ${answer.error}`);
          count(false);

          // The error is written out with its name: a prefix "Query failed" gives "Query failed:
          // Error: Prometheus request failed: ...".
          return getErrorResult(`${errorPrefix}: ${answer.error}`);
        }

        logInfo(`[MCP] ${tool.name}: succeeded on cluster ${clusterId}`);
        count(true);

        // This data is the whole response of Prometheus; what was asked for lies one level deeper,
        // in the data field of that response.
        return formatResponse(answer.value.data, input);
      },
    }),
  });
