import type { IComputedValue, IObservableValue } from "mobx";
import type { ZodObject, ZodRawShape, z } from "zod";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// The user's own AI tools may ask about his clusters, and put things in front of him, over the Model Context
// Protocol.

export type McpSettings = { readonly enabled: boolean };

export const mcpEnabledPersistedInjectionToken =
  getServiceInjectionToken<Persisted<IObservableValue<McpSettings>>>("mcp-enabled-persisted");

/** Whether MCP clients are served: not until the user turns it on. */
export const mcpEnabledStateInjectionToken =
  getServiceInjectionToken<IComputedValue<boolean>>("mcp-enabled-state");

export const toggleMcpEnabledInjectionToken =
  getServiceInjectionToken<() => void>("toggle-mcp-enabled");

/** Who calls a tool. */
export type McpCallContext = {
  /** The same as long as a client is connected. */
  readonly connectionId: string;
  readonly clientName: string | undefined;
  /** Aborts as the client cancels the call, or leaves. */
  readonly signal: AbortSignal;
};

/** Told of each client that has left, by the id of its connection. */
export const mcpConnectionEndInjectionToken = getInjectionToken2<
  () => (connectionId: string) => void
>({ id: "mcp-connection-end", cardinality: "zero-or-many" })();

export type McpToolResult = {
  readonly content: readonly (
    | { readonly type: "text"; readonly text: string }
    | { readonly type: "image"; readonly data: string; readonly mimeType: string }
  )[];
  readonly isError?: boolean;
};

/** The bytes of each text that a tool gives, unless it says otherwise. */
export const DEFAULT_MAX_OUTPUT_BYTES = 64 * 1024;

/** Stands after a text that was cut, and says how to ask for less. Sizes are in bytes. */
export const getTruncationNote = (size: number, limit: number, hint: string): string =>
  `\n\n[OUTPUT TRUNCATED — ${Math.ceil(size / 1024)} KB exceeds ${Math.ceil(limit / 1024)} KB limit. ${hint}]`;

export type McpTool = {
  /** Unique among all tools. */
  readonly name: string;
  readonly description: string;
  /** The arguments by name, or a schema for all of them. */
  readonly inputSchema?: ZodRawShape | ZodObject;
  readonly handler: (input: never, context: McpCallContext) => Promise<McpToolResult>;
  readonly isDisabled?: IComputedValue<boolean>;
  /** The most bytes of each text, or 0 for no limit. */
  readonly maxOutputBytes?: number;
  /** Says how to ask for less, after a text that was cut. */
  readonly truncationHint?: string;
};

/** Lets the compiler know what a handler is given. */
export const getMcpTool = <Shape extends ZodRawShape>(
  tool: Omit<McpTool, "inputSchema" | "handler"> & {
    readonly inputSchema: Shape;
    readonly handler: (
      input: z.output<ZodObject<Shape>>,
      context: McpCallContext,
    ) => Promise<McpToolResult>;
  },
): McpTool => tool;

export const mcpToolInjectionToken = getInjectionToken2<() => McpTool>({
  id: "mcp-tool",
  cardinality: "zero-or-many",
})();

/** Tools that come and go while clients are connected. One that stays as it is stays the same object. */
export const mcpToolsInjectionToken = getInjectionToken2<() => IComputedValue<readonly McpTool[]>>({
  id: "mcp-tools",
  cardinality: "zero-or-many",
})();

export const getTextResult = (text: string): McpToolResult => ({
  content: [{ type: "text", text }],
});

export const getErrorResult = (text: string): McpToolResult => ({
  ...getTextResult(text),
  isError: true,
});
