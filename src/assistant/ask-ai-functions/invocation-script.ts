import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";

/** The command of the command-line client that calls a function. */
export const callFunctionCommand = "call-function";

type Place = { readonly homeFolder: string; readonly isWindows: boolean };

/** The script by which AI tools call functions. It needs nothing that the user would have to install. */
export const getInvocationScriptPath = (
  joinPaths: (...segments: readonly string[]) => string,
  { homeFolder, isWindows }: Place,
): string =>
  joinPaths(homeFolder, ".k8sostrel", "ask-ai", isWindows ? "call-function.cmd" : "call-function");

/** A tool that Ostrel has started knows the socket of that one. Another finds the one that wrote the script. */
export const getInvocationScript = ({
  isWindows,
  clientPath,
  socketAddress,
}: Pick<Place, "isWindows"> & {
  readonly clientPath: string;
  readonly socketAddress: string;
}): string =>
  isWindows
    ? [
        "@echo off",
        `if not defined OSTREL_CLI_API_SOCKET set "OSTREL_CLI_API_SOCKET=${socketAddress}"`,
        `"${clientPath}" ${callFunctionCommand} %*`,
        "",
      ].join("\r\n")
    : [
        "#!/bin/sh",
        `test -n "$OSTREL_CLI_API_SOCKET" || export OSTREL_CLI_API_SOCKET=${shellQuote(socketAddress)}`,
        `exec ${shellQuote(clientPath)} ${callFunctionCommand} "$@"`,
        "",
      ].join("\n");
