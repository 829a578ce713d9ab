/*
 * Produces the JSON text that a user pastes into his MCP client. The path is awaited once, while
 * the environment is read inside a computed, so the text follows its changes.
 */
import { computed } from "mobx";
import { make } from "#core/container/injectable.ts";
import {
  cliEnvironmentInjectionToken,
  getCliPathInjectionToken,
} from "#shell/command-line/contracts.ts";

/** The configuration by which MCP clients start the command-line client as a server. */
export const mcpClientConfigurationInjectable = make("mcp-client-configuration", async (di) => {
  const command = await di.inject(getCliPathInjectionToken)();
  const environment = di.inject(cliEnvironmentInjectionToken);

  // The argument has to equal the name under which the main side registers the command.
  return computed(() =>
    JSON.stringify(
      {
        mcpServers: {
          "ostrel-desktop": { command, args: ["mcp-server"], env: environment.get() },
        },
      },
      undefined,
      2,
    ),
  );
});
