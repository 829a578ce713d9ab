/*
 * Passes requests to run a file or a command line on to main and returns its answer. Both go
 * through the same helper, which makes sure that a signal goes along even if the caller gave none.
 */
import { askMainInjectionToken, implement } from "#core/shared-functions/contracts.ts";
import {
  type CliOptions,
  cliExecuteInjectable,
  type ExecFileRequest,
  execFileInjectable,
} from "../contracts.ts";

/** What main runs ends with the page only if there is a signal, which aborts then. */
const withSignal = <Options extends { readonly signal?: AbortSignal | undefined }>(
  options?: Options,
) => ({ ...options, signal: options?.signal ?? new AbortController().signal });

export const execFileImplementation = implement(execFileInjectable, (di) => {
  // Asks for main's function by the id that both sides share, so the two must keep using the same
  // injectable.
  const execFile = di.inject(askMainInjectionToken, execFileInjectable.id, "asynchronous");

  // Copies the request, so the caller's object stays as it was. Its own signal is kept if there is
  // one.
  return (request: ExecFileRequest) =>
    execFile({ ...request, options: withSignal(request.options) });
});

export const cliExecuteImplementation = implement(cliExecuteInjectable, (di) => {
  const cliExecute = di.inject(askMainInjectionToken, cliExecuteInjectable.id, "asynchronous");

  return (command: string, options?: CliOptions) => cliExecute(command, withSignal(options));
});
