// How the command-line client has the application run a command: on a web socket, one for each run. The
// client first tells what to run, as JSON. From then on both send bytes of its standard streams.

export const runCommandPath = "/run-command";

export type CommandCall = {
  /** What was written after the client's own name. */
  readonly args: readonly string[];
  readonly env: Readonly<Record<string, string | undefined>>;
  readonly cwd: string;
};

/**
 * The first byte of the application's messages: the client's stream that the other bytes are for. With
 * that of its input, the application asks for more of it. The client answers with bytes, none at the end.
 */
export const standardStreams = { input: 0, output: 1, errors: 2 } as const;

/** The application closes the web socket with one of these. */
export const closeCodes = { completed: 1000, failed: 4000 } as const;
