/*
 * Keeps a hidden command of the command-line client in step with the user's setting. Once the
 * application is loaded, a MobX reaction reads the enabled state, registers the command when it
 * turns on and unregisters it when it turns off. A run of the command goes to the server runner,
 * which gets the streams of that run.
 */
import { reaction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  registerCommandInjectionToken,
  unregisterCommandInjectionToken,
} from "#shell/command-line/main/contracts.ts";
import { mcpEnabledStateInjectionToken } from "../contracts.ts";
import { runMcpServerInjectable } from "./run-mcp-server.ts";

const name = "mcp-server";

/** Lets clients start the server while the user wants it. */
export const registerMcpServerCommandInjectable = getInjectable({
  id: "register-mcp-server-command",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const register = di.inject(registerCommandInjectionToken);
      const unregister = di.inject(unregisterCommandInjectionToken);

      reaction(
        () => di.inject(mcpEnabledStateInjectionToken).get(),
        (isEnabled, wasEnabled) => {
          if (isEnabled) {
            void register({
              use: name,
              short: "Start MCP server over stdio",
              long: "Starts a Model Context Protocol server that communicates over stdio. Use with Claude Desktop, VS Code, Cursor, or any MCP-compatible client.",
              flags: [],
              hidden: true,
              silenceUsage: true,
              run: di.inject(runMcpServerInjectable),
            });
          } else if (wasEnabled) {
            // On the first run wasEnabled is undefined, so a setting that starts as off registers
            // nothing and unregisters nothing.
            unregister(name);
          }
        },
        { fireImmediately: true },
      );
    },
  }),
});
