import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";

// How windows run programs of the user's computer

type PseudoTerminalRun = {
  readonly write: (text: string) => void;
  readonly kill: () => void;
  /** The exit code, or nothing when the program could not be started. */
  readonly exited: Promise<number | undefined>;
};

/** Runs a program as if it wrote to a terminal. */
export const runInPseudoTerminalInjectionToken =
  getServiceInjectionToken<
    (
      command: string,
      args: readonly string[],
      options?: {
        readonly cwd?: string | undefined;
        readonly env?: EnvironmentVariables | undefined;
        readonly onOutput?: ((text: string) => void) | undefined;
      },
    ) => PseudoTerminalRun
  >("run-in-pseudo-terminal");

export type ProgramOutcome = {
  /** Nothing when the program could not be started. */
  readonly exitCode: number | undefined;
  /** All that it wrote. */
  readonly output: string;
  readonly standardOutput: string;
  /** Whether the signal has ended it. */
  readonly cancelled: boolean;
};

/** Runs a program to its end, and gives what it has written as plain text: `runProgram("git", ["clone", url], { cwd })` */
export const runProgramInjectionToken =
  getServiceInjectionToken<
    (
      command: string,
      args: readonly string[],
      options?: {
        /** Takes the command for a command line of the user's own shell. */
        readonly shell?: boolean | undefined;
        readonly cwd?: string | undefined;
        readonly env?: EnvironmentVariables | undefined;
        /** What the program reads on its standard input. */
        readonly input?: string | undefined;
        readonly signal?: AbortSignal | undefined;
        readonly onStandardOutput?: ((text: string) => void) | undefined;
      },
    ) => Promise<ProgramOutcome>
  >("run-program");

export type DetachedStart = { readonly ok: true } | { readonly ok: false; readonly reason: string };

/** Starts a command line that outlives the application, and tells whether it has started. */
export const spawnDetachedOnHostInjectionToken =
  getServiceInjectionToken<(commandLine: string) => Promise<DetachedStart>>(
    "spawn-detached-on-host",
  );

// What windows and main tell each other

type ProgramToStart = {
  readonly runId: string;
  readonly command: string;
  readonly args: readonly string[];
  readonly cwd?: string | undefined;
  readonly env?: EnvironmentVariables | undefined;
};

export const startInPseudoTerminalChannel = getRequestChannel<
  ProgramToStart,
  { readonly started: boolean }
>("start-in-pseudo-terminal");

export const writeToPseudoTerminalChannel = getRequestChannel<{
  readonly runId: string;
  readonly text: string;
}>("write-to-pseudo-terminal");

export const killPseudoTerminalChannel = getRequestChannel<{ readonly runId: string }>(
  "kill-pseudo-terminal",
);

export const pseudoTerminalOutputChannel = getMessageChannel<{
  readonly runId: string;
  readonly text: string;
}>("pseudo-terminal-output");

export const pseudoTerminalExitChannel = getMessageChannel<{
  readonly runId: string;
  readonly exitCode: number;
}>("pseudo-terminal-exit");

export const spawnDetachedOnHostChannel = getRequestChannel<string, DetachedStart>(
  "spawn-detached-on-host",
);
