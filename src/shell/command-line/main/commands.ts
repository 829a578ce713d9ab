import { getInjectable } from "#core/container/injectable.ts";
import {
  type CliCommand,
  registerCommandInjectionToken,
  unregisterCommandInjectionToken,
} from "./contracts.ts";

/** By name. */
export const commandsInjectable = getInjectable({
  id: "commands",
  instantiate: () => new Map<string, CliCommand>(),
});

const nameOfCommand = ({ use }: Pick<CliCommand, "use">) => use.split(" ", 1).join();

export const registerCommandInjectable = getInjectable({
  id: "register-command",
  injectionToken: registerCommandInjectionToken,
  instantiate: (di) => async (command) => {
    di.inject(commandsInjectable).set(nameOfCommand(command), command);
  },
});

export const unregisterCommandInjectable = getInjectable({
  id: "unregister-command",
  injectionToken: unregisterCommandInjectionToken,
  instantiate: (di) => (name) => {
    di.inject(commandsInjectable).delete(name);
  },
});
