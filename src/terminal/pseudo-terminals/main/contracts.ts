import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { Environment } from "#storage/child-processes/contracts.ts";

/** A program that runs as in a terminal. */
export type PseudoTerminal = {
  readonly pid: number;
  readonly cols: number;
  readonly rows: number;
  readonly write: (text: string) => void;
  readonly resize: (columns: number, rows: number) => void;
  readonly kill: () => void;
  readonly onData: (listener: (text: string) => void) => { readonly dispose: Disposer };
  /** The code is 0 as well if a signal has ended the program. */
  readonly onExit: (
    listener: (end: { readonly exitCode: number; readonly signal?: number | undefined }) => void,
  ) => { readonly dispose: Disposer };
  /** Keeps the program waiting as soon as it writes more than a little. */
  readonly pause: () => void;
  readonly resume: () => void;
};

export type SpawnPty = (
  command: string,
  args: readonly string[],
  options: {
    readonly cwd: string;
    readonly env: Environment;
    readonly cols: number;
    readonly rows: number;
    /** The kind of terminal that the program takes it for. */
    readonly name: "xterm-256color" | "xterm";
  },
) => PseudoTerminal;

export const spawnPtyInjectionToken = getServiceInjectionToken<Promise<SpawnPty>>("spawn-pty");

/**
 * Says why a program can't start: nothing if it can. A pseudo-terminal itself does not tell, but ends like one
 * whose program has failed.
 */
export type FindObstacle = (program: {
  readonly command: string;
  readonly cwd: string;
  readonly env: Environment;
}) => Promise<string | undefined>;

export const findObstacleInjectionToken = getServiceInjectionToken<FindObstacle>(
  "find-obstacle-for-pseudo-terminal",
);
