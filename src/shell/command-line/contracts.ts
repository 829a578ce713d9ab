import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// The command-line client comes with the application, and asks it to run its commands.

/** Where the application listens to its command-line client. */
export type CliSocket = {
  /** A file, or the named pipe on Windows. */
  readonly path: string;
  /** The path as the client takes it: "unix:///home/anna/.k8sostrel/cli.sock". */
  readonly address: string;
};

export const cliSocketInjectionToken =
  getServiceInjectionToken<IComputedValue<CliSocket>>("cli-socket");

/** Leads the client to this application. Give it to programs that call the client. */
export const cliEnvironmentInjectionToken =
  getServiceInjectionToken<IComputedValue<{ readonly OSTREL_CLI_API_SOCKET: string }>>(
    "cli-environment",
  );

/** The client's program, for who writes commands such as those in kubeconfigs. */
export const getCliPathInjectionToken =
  getServiceInjectionToken<() => Promise<string>>("get-cli-path");
