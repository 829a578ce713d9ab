/*
 * Derives the socket for the command-line client and the environment variable that leads the
 * client to it. The variable is computed from the socket, so it follows when the socket changes.
 */
import { computed } from "mobx";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  environmentVariableInjectionToken2,
  isDevelopmentInjectionToken,
  platformInjectionToken,
} from "#core/platform/contracts.ts";
import { cliEnvironmentInjectionToken, cliSocketInjectionToken } from "./contracts.ts";
import { getCliSocket } from "./places.ts";

export const cliSocketInjectable = provide(cliSocketInjectionToken, (di) => {
  const platform = di.inject(platformInjectionToken);
  const homeFolder = di.inject(homeDirectoryInjectionToken);
  const isDevelopment = di.inject(isDevelopmentInjectionToken);
  const userName = di.inject(environmentVariableInjectionToken2, "USERNAME");

  // The user name is read inside the computation, so a change to it gives a new socket. The other
  // three values are read once.
  return computed(() =>
    getCliSocket({ platform, homeFolder, isDevelopment, userName: userName.get() }),
  );
});

export const cliEnvironmentInjectable = provide(cliEnvironmentInjectionToken, (di) => {
  const socket = di.inject(cliSocketInjectionToken);

  // Passes on the address, which is the form the client takes, not the bare path.
  return computed(() => ({ OSTREL_CLI_API_SOCKET: socket.get().address }));
});
