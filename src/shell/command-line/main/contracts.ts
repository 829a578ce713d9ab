import { EventEmitter } from "node:events";
import type { Readable, Writable } from "node:stream";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/types.ts";

type Stdio = { readonly in: Readable; readonly out: Writable; readonly err: Writable };

/** One run of a command, for somebody who called the command-line client. Emits "abort" when they left. */
export class CliContext extends EventEmitter<{ abort: [] }> {
  /** What was written after the command's name, without the flags. */
  readonly args: readonly string[];
  readonly flags: Readonly<Record<string, string | boolean | undefined>>;
  readonly env: Readonly<Record<string, string | undefined>>;
  readonly cwd: string;
  readonly stdio: Stdio;

  constructor(
    args: CliContext["args"],
    flags: CliContext["flags"],
    env: CliContext["env"],
    cwd: string,
    stdio: Stdio,
  ) {
    super();
    this.args = args;
    this.flags = flags;
    this.env = env;
    this.cwd = cwd;
    this.stdio = stdio;
  }

  get stdin() {
    return this.stdio.in;
  }

  get stdout() {
    return this.stdio.out;
  }

  get stderr() {
    return this.stdio.err;
  }

  end() {
    this.emit("abort");
    this.stdin.push(null);
  }
}

export type CliCommand = {
  /** The command's name and its arguments: "get-gke-token <account-id>". */
  readonly use: string;
  /** One line for the client's help. */
  readonly short: string;
  readonly long: string;
  readonly flags: readonly {
    readonly name: string;
    readonly type: "boolean" | "string";
    readonly description: string;
  }[];
  /** The client's help doesn't name it. */
  readonly hidden?: boolean;
  /** Its help is not shown when it was called wrongly. */
  readonly silenceUsage?: boolean;
  /** Tells its own failures on `stderr`, then throws or rejects for the client to end as failed. */
  readonly run: (context: CliContext) => Promise<void>;
};

/** Once it has resolved, the command-line client can run the command. */
export const registerCommandInjectionToken = getInjectionToken2<
  () => (command: CliCommand) => Promise<void>
>({ id: "register-command", cardinality: "one" })();

/** Takes the command's name, the first word of its `use`. */
export const unregisterCommandInjectionToken = getInjectionToken2<() => (name: string) => void>({
  id: "unregister-command",
  cardinality: "one",
})();

/** An answer with a status other than 200. */
export type RouteResponse = {
  readonly body: unknown;
  readonly statusCode: number;
  readonly code: (statusCode: number) => RouteResponse;
};

export type ResponseToolkit = { readonly response: (body: unknown) => RouteResponse };

/**
 * What else programs ask the application on its command-line socket:
 *
 *     {
 *       method: "POST",
 *       path: "/telemetry",
 *       handler: ({ payload }, toolkit) => isEvent(payload) ? send(payload) : toolkit.response({}).code(400),
 *     }
 */
export type CliRoute = {
  readonly method: "GET" | "POST";
  readonly path: string;
  /** Gives what is sent as JSON. It may take as long as it needs. */
  readonly handler: (
    request: { readonly payload: unknown },
    toolkit: ResponseToolkit,
  ) => MaybePromise<unknown>;
};

export const routeInjectionToken = getInjectionToken2<() => CliRoute>({
  id: "cli-route",
  cardinality: "zero-or-many",
})();
