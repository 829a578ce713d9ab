/*
 * Runs a program to its end and collects what it writes, directly or as a command line of the
 * user's shell. Both streams are decoded, freed from control sequences and joined in the order of
 * arrival, and standard output is also kept by itself. An error, the close of the program or an
 * abort ends the waiting, whichever comes first, and what has been collected by then is returned.
 */
import { provide } from "#core/container/injectable.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { clearAgentSessionEnvVars } from "#core/utilities/shells/environment.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import { detectShellType, type ShellFamily, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { spawnInjectionToken } from "#storage/child-processes/contracts.ts";
import { type ProgramOutcome, runProgramInjectionToken } from "../contracts.ts";

const escapeCharacter = "\x1b";
/**
 * Turns "\x1b[1mbold\x1b[0m" into "bold".
 */
const controlSequences = new RegExp(`${escapeCharacter}\\[[\\d;?]*[a-zA-Z]`, "g");

const runArguments: Readonly<Record<ShellFamily, readonly string[]>> = {
  posix: ["-c"],
  fish: ["-c"],
  cmd: ["/d", "/s", "/c"],
  powershell: ["-Command"],
};

/** A command line, as arguments of a shell. */
const toShellArguments = (shell: string, command: string, args: readonly string[]) => {
  // The family decides on the quoting and on the arguments before the command line, so the two
  // can't disagree.
  const family = shellFamilyOf(detectShellType(shell));
  // Only the arguments are quoted: `echo` with "it's $HOME" prints just that, and the shell
  // doesn't replace the variable.
  const commandLine = [command, ...args.map(shellQuoteByFamily[family])].join(" ");

  return [...runArguments[family], commandLine];
};

export const runProgramInjectable = provide(runProgramInjectionToken, (di) => {
  const spawn = di.inject(spawnInjectionToken);
  const variables = di.inject(environmentVariablesInjectionToken);
  const userShell = di.inject(userShellInjectionToken);

  return async (
    command,
    args,
    { shell = false, cwd, env, input, signal, onStandardOutput } = {},
  ): Promise<ProgramOutcome> => {
    // The variables of the caller come last and win over those of the environment. `cwd` and
    // `signal` are left out altogether if they aren't given.
    const program = spawn(
      shell ? userShell.get() : command,
      shell ? toShellArguments(userShell.get(), command, args) : args,
      {
        env: { ...clearAgentSessionEnvVars(variables.get()), ...env },
        ...(cwd !== undefined && { cwd }),
        ...(signal && { signal }),
      },
    );
    const { promise: ended, resolve: end } = Promise.withResolvers<number | undefined>();
    let output = "";
    let standardOutput = "";

    const follow = (name: "stdout" | "stderr", onText: (text: string) => void) => {
      // Each stream needs its own decoder, or half a character of one would be joined with bytes
      // of the other.
      const decoder = new TextDecoder();
      program[name]?.on("data", (chunk) => {
        const text = decoder.decode(chunk, { stream: true }).replaceAll(controlSequences, "");
        output += text;
        onText(text);
      });
    };

    follow("stderr", () => {});
    follow("stdout", (text) => {
      standardOutput += text;
      onStandardOutput?.(text);
    });
    program.on("error", () => end(undefined));
    // Unlike "exit", "close" comes after the streams have ended, so no output is missing. A
    // program that a signal has ended has no code and gets 1.
    program.on("close", (code) => end(code ?? 1));
    // What it has started may hold its output open.
    const stopListening = signal ? onAbort(signal, () => end(undefined)) : () => {};
    // Closes the input even if there is none to write. Otherwise a program that reads to the end,
    // like `cat`, would wait forever.
    program.stdin?.end(input);
    const exitCode = await ended;
    stopListening();

    // The exit code is undefined after a failed start and after an abort that ended the waiting;
    // `cancelled` tells the two apart.
    return { exitCode, output, standardOutput, cancelled: signal?.aborted ?? false };
  };
});
