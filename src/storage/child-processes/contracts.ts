import { getInjectable } from "#core/container/injectable.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type InjectionToken2,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { platformInjectionToken, processArchInjectable } from "#core/platform/contracts.ts";
import { getLocalFunction, getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Every process has these functions. The programs of windows run in main, and end with their page.

export type Environment = Readonly<Record<string, string | undefined>>;

type Listen<Chunk> = {
  (event: "data", listener: (chunk: Chunk) => void): unknown;
  (event: "end" | "close", listener: () => void): unknown;
  (event: "error", listener: (error: Error) => void): unknown;
};

/** The output of a program, as it comes. */
export type ProgramOutput = {
  readonly on: Listen<Uint8Array>;
  readonly off: Listen<Uint8Array>;
};

type ListenToProgram = {
  (event: "spawn", listener: () => void): unknown;
  /** The program could not start, or not be ended. In main this is uncaught where nobody listens. */
  (event: "error", listener: (error: Error) => void): unknown;
  /** "close" comes after "exit", once all output has been read. */
  (
    event: "exit" | "close",
    listener: (code: number | null, signal: string | null) => void,
  ): unknown;
};

export type EndSignal = "SIGTERM" | "SIGKILL" | "SIGINT" | "SIGHUP";

export type RunningProgram = {
  readonly stdin: {
    readonly write: (data: string | Uint8Array) => unknown;
    readonly end: (data?: string | Uint8Array) => unknown;
    /** The program may end before it has read all: listen for that where you write. */
    readonly on: (event: "error", listener: (error: Error) => void) => unknown;
  } | null;
  readonly stdout: ProgramOutput | null;
  readonly stderr: ProgramOutput | null;
  readonly on: ListenToProgram;
  readonly off: ListenToProgram;
  readonly kill: (signal?: EndSignal) => boolean;
  /** Lets the program outlive the process that started it. */
  readonly unref: () => void;
};

type Stream = "pipe" | "ignore" | "inherit";

export type SpawnOptions = {
  readonly cwd?: string;
  readonly env?: Environment;
  readonly stdio?: Stream | readonly [stdin: Stream, stdout: Stream, stderr: Stream];
  readonly detached?: boolean;
  readonly shell?: boolean | string;
  /** Ends the program with all that it has started. */
  readonly signal?: AbortSignal;
};

/** Starts a program, and gives it at once. */
export const spawnInjectionToken =
  getServiceInjectionToken<
    (command: string, args?: readonly string[], options?: SpawnOptions) => RunningProgram
  >("spawn");
export const spawnInjectable = getLocalFunction("spawn", spawnInjectionToken);

export type ExecFileRequest = {
  readonly filePath: string;
  readonly args?: readonly string[];
  readonly options?: {
    readonly cwd?: string;
    readonly env?: Environment;
    readonly signal?: AbortSignal | undefined;
    /** The most bytes that the program may write, 32 MiB unless given. */
    readonly maxBuffer?: number;
    /** In milliseconds. */
    readonly timeout?: number;
  };
  /** What the program reads on its standard input. */
  readonly input?: string | undefined;
};

type ProgramEnd = {
  readonly cmd?: string | undefined;
  readonly killed?: boolean | undefined;
  /** The exit code, or the operating system's for a program that could not start. */
  readonly code?: number | string | null | undefined;
  readonly signal?: string | null | undefined;
};

/** Tells how the program ended, and what it had written until then. */
export type ExecFileError = Error &
  ProgramEnd & { readonly stdout: string; readonly stderr: string };

/** Runs a program to its end, and gives what it wrote to standard output. */
export const execFileInjectionToken =
  getServiceInjectionToken<(request: ExecFileRequest) => Promise<Result<string, ExecFileError>>>(
    "exec-file",
  );
export const execFileInjectable = getSharedFunction("exec-file", execFileInjectionToken);

export type ForkError =
  { readonly code: number | null; readonly signal: string | null; readonly stderr: string } | Error;

/** Runs a script of ours to its end in a Node.js of its own. */
export const forkInjectable =
  getSharedFunction<
    (
      filePath: string,
      args?: readonly string[],
      options?: { readonly cwd?: string; readonly env?: Environment },
    ) => Promise<Result<string, ForkError>>
  >("fork");

/** The digest of a file in hexadecimal, by "sha256" unless another algorithm is given. */
export const getChecksumInjectionToken =
  getServiceInjectionToken<(filePath: string, algorithm?: "sha256" | "sha1") => Promise<string>>(
    "get-checksum",
  );
export const getChecksumInjectable = getSharedFunction("get-checksum", getChecksumInjectionToken);

// Programs that come with the application, or that it has downloaded

/**
 * Names such a program. Its type says what the integrity check needs to know of it:
 *
 *     export const kubectlBinaryKind = getTypedSpecifier<{ version: string }>()("kubectl");
 */
export type BinaryKind<CheckOptions = void> = TypedSpecifier<CheckOptions, string>;

/** Tells whether a file is the program that it should be. Registered for each kind of program. */
export const checkFileIntegrityInjectionToken = getInjectionToken2<
  () => (filePath: string, checkOptions: never) => Promise<boolean>
>({ id: "check-file-integrity", cardinality: "zero-or-many", abstract: true })(
  <CheckOptions>(kind: BinaryKind<CheckOptions>) =>
    getInjectionToken2<() => (filePath: string, checkOptions: CheckOptions) => Promise<boolean>>({
      id: `check-file-integrity/${kind}`,
      speciality: kind,
      cardinality: "one",
    })(),
);

/**
 * Checks a program that comes with the application: its digest must be the one that the build has found, which
 * is on the token for this platform and architecture.
 */
export const getCheckOfShippedProgram = (
  kind: BinaryKind,
  checksumInjectionToken: InjectionToken2<() => string, "zero-or-one">,
) =>
  getInjectable({
    id: `check-file-integrity-of-${kind}`,
    injectionToken: checkFileIntegrityInjectionToken.for(kind),
    instantiate: (di) => {
      const getChecksum = di.inject(getChecksumInjectionToken);
      const platform = di.inject(platformInjectionToken);
      const architecture = di.inject(processArchInjectable);
      const [expected] = di.injectMany(checksumInjectionToken.for(platform).for(architecture));

      return async (filePath: string) => (await getChecksum(filePath)) === expected;
    },
  });

/** Why a program was not started: its file is not what it should be. */
export class BinaryIntegrityError extends Error {
  override readonly name = "BinaryIntegrityError";
}

export type SpawnRequest = {
  readonly command: string;
  readonly args?: readonly string[];
  readonly options?: SpawnOptions;
};

/** As `spawn`, for a program whose file is checked first: `spawnSecure(proxyBinaryKind)({ command })` */
export const spawnSecureInjectionToken = getServiceInjectionToken<
  <CheckOptions>(
    kind: BinaryKind<CheckOptions>,
  ) => (request: SpawnRequest, checkOptions: CheckOptions) => Promise<RunningProgram>
>("spawn-secure-injection-token");

/** As `execFile`, for a program whose file is checked first. Rejects with whatever fails. */
export const execFileSecureInjectionToken = getServiceInjectionToken<
  <CheckOptions>(
    kind: BinaryKind<CheckOptions>,
  ) => (request: ExecFileRequest, checkOptions: CheckOptions) => Promise<string>
>("exec-file-secure-injection-token");

// Ports

/** Why no port was found, with all that the program had written until then. */
export class GetPortFromStreamError extends Error {
  override readonly name = "GetPortFromStreamError";
  readonly logLines: readonly string[];

  constructor(logLines: readonly string[], cause: unknown) {
    super("Failed to get port from stream", { cause });
    this.logLines = logLines;
  }
}

/** Finds the port that a program writes it listens on. The expression has a group "address". */
export const getPortFromStreamInjectionToken =
  getServiceInjectionToken<
    (request: {
      readonly stream: ProgramOutput;
      readonly lineRegex: RegExp;
      readonly signal: AbortSignal;
    }) => Promise<Result<number, GetPortFromStreamError>>
  >("get-port-from-stream");

export type PortRequest = {
  readonly port: number;
  /** "127.0.0.1" unless given. */
  readonly host?: string;
  /** The pause between two attempts, in milliseconds. */
  readonly intervalMs: number;
  readonly signal: AbortSignal;
};

export const waitUntilPortIsUsedInjectionToken =
  getServiceInjectionToken<(request: PortRequest) => Promise<Result<undefined, Error>>>(
    "wait-until-port-is-used",
  );
export const waitUntilPortIsUsedInjectable = getSharedFunction(
  "wait-until-port-is-used",
  waitUntilPortIsUsedInjectionToken,
);

export const waitUntilPortIsFreeInjectionToken =
  getServiceInjectionToken<(request: PortRequest) => Promise<Result<undefined, Error>>>(
    "wait-until-port-is-free",
  );
export const waitUntilPortIsFreeInjectable = getSharedFunction(
  "wait-until-port-is-free",
  waitUntilPortIsFreeInjectionToken,
);

// Command lines

export type CliOptions = {
  readonly cwd?: string;
  readonly env?: Environment;
  /** The path of the shell that reads the command line: the system's unless given. */
  readonly shell?: string;
  readonly signal?: AbortSignal;
};

/** Why a command line failed. One that writes to standard error has failed too. */
export type CliFailure =
  | {
      readonly id: "cli-execution-failure";
      readonly message: string;
      readonly payload: ProgramEnd;
    }
  | {
      readonly id: "cli-execution-failure-for-stderr";
      readonly message: string;
      readonly payload: { readonly stdout: string; readonly stderr: string };
    };

/**
 * Runs a command line in the system's shell, with the application's environment. Never put a value into
 * it that you have not quoted: better run a program with `execFile`.
 */
export const cliExecuteInjectionToken =
  getServiceInjectionToken<
    (command: string, options?: CliOptions) => Promise<Result<string, CliFailure>>
  >("cli-execute");
export const cliExecuteInjectable = getSharedFunction("cli-execute", cliExecuteInjectionToken);

/** As `cliExecute`, but rejects with the failure. */
export const runCliCommandInjectionToken =
  getServiceInjectionToken<(command: string, options?: CliOptions) => Promise<string>>(
    "run-cli-command",
  );

/** A command line with a tag for each value: `{ commandTemplate: "code --goto {file}" }` */
export type CommandTemplate = { readonly commandTemplate: string };

export const cliCommandInjectionToken = getInjectionToken2<() => CommandTemplate>({
  id: "cli-command-injection-token",
  cardinality: "zero-or-many",
})();

/** Runs such a command line. Each value reaches the program as one argument, whatever is in it. */
export const executeCliCommandInjectionToken = getInjectionToken2<
  (
    command: CommandTemplate,
  ) => (values?: Readonly<Record<string, string>>) => Promise<Result<string, CliFailure>>
>({ id: "execute-cli-command-injection-token", cardinality: "one" })();

/** Runs kubectl for a cluster: `runKubectl(["get", "pods"], { signal })` */
export const runKubectlInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (
    args: readonly string[],
    options?: { readonly signal?: AbortSignal; readonly input?: string },
  ) => Promise<string>
>({ id: "run-kubectl", cardinality: "one" })();

/** Runs the kubectl that fits a cluster, against it, and gives what it wrote. Rejects when it fails. */
export const execKubectlForClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => Promise<(request: Omit<ExecFileRequest, "filePath">) => Promise<string>>
>({ id: "exec-kubectl-for-cluster", cardinality: "one" })();
