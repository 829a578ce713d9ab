import { EventEmitter } from "node:events";
import type { Readable, Writable } from "node:stream";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** One run of a command, for who called the command-line client. Emits "abort" when they have left. */
export class CliContext extends EventEmitter<{ abort: [] }> {
  /** What was written after the command's name, without the flags. */
  readonly args: readonly string[];
  readonly flags: Readonly<Record<string, string | boolean | undefined>>;
  readonly env: Readonly<Record<string, string | undefined>>;
  readonly cwd: string;
  readonly stdio: { readonly in: Readable; readonly out: Writable; readonly err: Writable };

  constructor(
    args: CliContext["args"],
    flags: CliContext["flags"],
    env: CliContext["env"],
    cwd: CliContext["cwd"],
    stdio: CliContext["stdio"],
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
  /** One line for the list of commands. */
  readonly short: string;
  readonly long: string;
  readonly flags: readonly {
    readonly name: string;
    readonly type: "boolean" | "string";
    readonly description: string;
  }[];
  /** Leaves it out of the list of commands. */
  readonly hidden?: boolean;
  /** Says nothing of its arguments when it is called with wrong flags. */
  readonly silenceUsage?: boolean;
  /** Tells of its own failures on `stderr`, and then rejects. */
  readonly run: (context: CliContext) => Promise<void>;
};

/**
 * Once it has resolved, the command-line client can run the command. An instant
 * (`getInstantInjectableBunch`) can take the command back when its feature leaves.
 */
export const registerCommandInjectionToken =
  getServiceInjectionToken<(command: CliCommand) => Promise<void>>("register-command");

/** Takes the command's name, the first word of its `use`. */
export const unregisterCommandInjectionToken =
  getServiceInjectionToken<(name: string) => void>("unregister-command");

/**
 * A route for what else programs can ask the application on its command-line socket. The handler gives what is
 * sent as JSON, and may take as long as it needs:
 *
 *     {
 *       method: "POST",
 *       path: "/notes",
 *       handler: async ({ payload }, { response }) =>
 *         isNote(payload) ? addNote(payload) : response({ message: "This is no note" }).code(400),
 *     }
 */
export type CliRoute = {
  readonly method: "GET" | "POST";
  readonly path: string;
  readonly handler: (
    request: { readonly payload: unknown },
    toolkit: {
      readonly response: (body: object) => { readonly code: (statusCode: number) => object };
      /** Aborts when whoever asks has left. */
      readonly signal: AbortSignal;
    },
  ) => MaybePromise<object>;
};

export const routeInjectionToken = getInjectionToken2<() => CliRoute>({
  id: "cli-route",
  cardinality: "zero-or-many",
})();
