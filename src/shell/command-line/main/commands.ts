/*
 * Keeps the commands in one map, which registering fills and unregistering empties, and from which
 * a call is looked up.
 */
import { make, provide } from "#core/container/injectable.ts";
import {
  type CliCommand,
  registerCommandInjectionToken,
  unregisterCommandInjectionToken,
} from "./contracts.ts";

/** By name. */
export const commandsInjectable = make("commands", () => new Map<string, CliCommand>());

/**
 * "get-token <account-id>" gives "get-token", and a `use` of one word gives itself.
 */
const nameOfCommand = ({ use }: Pick<CliCommand, "use">) => use.split(" ", 1).join();

export const registerCommandInjectable = provide(
  registerCommandInjectionToken,
  (di) => async (command) => {
    // A second command of the same name replaces the first.
    di.inject(commandsInjectable).set(nameOfCommand(command), command);
  },
);

export const unregisterCommandInjectable = provide(
  unregisterCommandInjectionToken,
  (di) => (name) => {
    di.inject(commandsInjectable).delete(name);
  },
);
