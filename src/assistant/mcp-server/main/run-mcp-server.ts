/*
 * Runs one MCP connection from start to end over the streams of a command. It makes a server,
 * fills in the changing tools, connects it and then waits until it is closed. The end of input
 * closes it, and so does a fixed tool that becomes available or unavailable. Whatever the cause,
 * the reactions are stopped and the listeners for the end of a connection are told its id.
 */
import { comparer, reaction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { CliCommand } from "#shell/command-line/main/contracts.ts";
import { mcpConnectionEndInjectionToken, mcpToolInjectionToken } from "../contracts.ts";
import { createMcpServerInjectable } from "./create-mcp-server.ts";
import { keepChangingMcpToolsCurrentInjectable } from "./keep-changing-tools-current.ts";
import { connectionIdOf } from "./register-mcp-tool.ts";

/** Serves one client on the standard streams of a command, until either side has had enough. */
export const runMcpServerInjectable = make("run-mcp-server", (di): CliCommand["run"] => {
  const createServer = di.inject(createMcpServerInjectable);
  const keepCurrent = di.inject(keepChangingMcpToolsCurrentInjectable);
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);
  const logError = di.inject(logErrorInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);

  return async ({ stdin, stdout }) => {
    const { StdioServerTransport } = await import("@modelcontextprotocol/sdk/server/stdio.js");
    const server = await createServer();
    const { promise: closed, resolve } = Promise.withResolvers<void>();
    // Callers do not wait for closing, so a failure is swallowed here rather than left as an
    // unhandled rejection.
    const close = () => server.close().catch(noop);

    server.server.onerror = (error) => logError(`[MCP] server error (non-fatal): ${error}`);
    server.server.onclose = resolve;
    stdin.once("end", () => {
      setImmediate(close);
      tellTelemetry({ name: "mcp-server", action: "closed", userInteraction: false });
    });

    // This fires at once and before connecting, so the client's first list already holds the
    // changing tools.
    const stopKeepingCurrent = keepCurrent(server);
    // Clients that have read the list of tools read it again when they connect anew.
    const stopWatching = reaction(
      () => di.injectMany(mcpToolInjectionToken).map(({ isDisabled }) => isDisabled?.get()),
      () => {
        // The reaction does not fire at the start, and the structural comparison ignores a new
        // array with equal values, so only a real change ends the connection.
        logInfo("[MCP] tool availability changed, closing server for reset");
        void close();
      },
      { equals: comparer.structural },
    );

    try {
      // Connecting settles as soon as the transport has started. Waiting for the close as well
      // keeps the command running while the client is served.
      await server.connect(new StdioServerTransport(stdin, stdout));
      await closed;
    } finally {
      // Both reactions read state that outlives the connection and would go on working for a
      // closed server if they were not stopped, also when connecting fails.
      stopWatching();
      stopKeepingCurrent();

      for (const tell of di.injectMany(mcpConnectionEndInjectionToken)) {
        tell(connectionIdOf(server));
      }
    }
  };
});
