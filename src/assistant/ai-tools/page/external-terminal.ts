/*
 * Answers a request for an external terminal with the command line that opens it, without running
 * it. It waits until the user's own command is loaded, as an unloaded one would pass for an empty
 * one.
 */
import { provide } from "#core/container/injectable.ts";
import { platformInjectionToken } from "#core/platform/contracts.ts";
import { openInExternalTerminalOfChoiceInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { getExternalTerminalCommand } from "../external-terminal.ts";
import { externalTerminalCommandInjectable } from "./settings.ts";

export const openInExternalTerminalOfChoiceInjectable = provide(
  openInExternalTerminalOfChoiceInjectionToken,
  (di) => async (request) => {
    const ownCommand = await di.inject(externalTerminalCommandInjectable).promise();

    return getExternalTerminalCommand(di.inject(platformInjectionToken), ownCommand.get(), request);
  },
);
