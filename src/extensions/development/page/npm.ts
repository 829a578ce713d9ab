/*
 * Runs npm for other parts of the application, and watches whether npm and git can be run at all.
 * A call first builds the environment from its options, then takes one of two ways: as a plain
 * program, whose outcome is handed on, or in a pseudo terminal, whose output is gathered here and
 * which can be stopped at a prompt. Both ways cut the output into lines with the same splitter.
 */
import { mapKeys, mapValues } from "es-toolkit";
import { computed } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import {
  environmentVariableInjectionToken2,
  environmentVariablesInjectionToken,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  runInPseudoTerminalInjectionToken,
  runProgramInjectionToken,
} from "#terminal/programs/contracts.ts";
import {
  type NpmOptions,
  npmIsInstalledInjectionToken,
  runNpmInjectable as runNpmToken,
} from "../contracts.ts";

// biome-ignore lint/suspicious/noControlCharactersInRegex: terminals are controlled by these
const controlSequences = /\x1b(?:\[[\d;?]*[a-zA-Z]|\][^\x07]*\x07|[=>()][A-Z\d]?)/g;

/** Gives whole lines on, and lets who listens see the one that is not yet ended. */
const splitLines = (onLine: (line: string) => void, onRest: (rest: string) => void) => {
  // Output comes in pieces that can end in the middle of a line. "ab\ncd" followed by "ef\n" gives
  // the lines "ab" and "cdef", and leaves an empty rest.
  let rest = "";

  return (text: string) => {
    // A lone "\r" ends a line as well, so progress that is redrawn in place arrives as separate
    // lines.
    const lines = `${rest}${text}`.split(/\r?\n|\r/);
    rest = lines.pop() ?? "";
    lines.forEach(onLine);
    onRest(rest);
  };
};

export const runNpmInjectable = provide(runNpmToken, (di) => {
  const runProgram = di.inject(runProgramInjectionToken);
  const runInPseudoTerminal = di.inject(runInPseudoTerminalInjectionToken);
  const isWindows = di.inject(isWindowsInjectionToken);
  const variables = di.inject(environmentVariablesInjectionToken);

  /** Without what it says of npm, or of the same settings. An empty value counts as none. */
  const getEnvironment = ({ isolated = false, settings = {} }: NpmOptions) => {
    // The setting `registry` becomes `npm_config_registry`, which npm reads as configuration.
    const given = mapKeys(settings, (_, name) => `npm_config_${name}`);
    // Inherited names are compared in lower case, so `NPM_CONFIG_REGISTRY` gives way to the
    // setting `registry`. When isolated, each inherited `npm_config_` variable is blanked.
    const isReplaced = (name: string) =>
      /^npm_config_/i.test(name) && (isolated || name.toLowerCase() in given);

    // The given settings are spread last, or the blanked variables of the same name would win over
    // them.
    return {
      ...mapValues(variables.get(), (value, name) => (isReplaced(name) ? "" : value)),
      ...given,
    };
  };

  return async (args, options) => {
    const { cwd, signal, onLine = () => {}, stopAtPrompt, withPseudoTerminal = false } = options;
    const env = getEnvironment(options);

    if (!withPseudoTerminal) {
      // The line that is not yet ended goes nowhere here: `stopAtPrompt` only has an effect in a
      // pseudo terminal.
      const pass = splitLines(onLine, () => {});
      const outcome = await runProgram("npm", args, {
        cwd,
        signal,
        // There, npm is a script that only a shell runs.
        shell: isWindows,
        env,
        onStandardOutput: pass,
      });

      return { ...outcome, stoppedAtPrompt: false };
    }

    let output = "";
    let stoppedAtPrompt = false;
    // `run` is assigned further down, so this may only be called once the terminal has been
    // started.
    const stop = () => run.kill();
    // A program that waits for an answer leaves its question on a line without an end. The whole
    // rest is tested after each piece, so a question that arrives in two pieces is still found.
    const pass = splitLines(onLine, (rest) => {
      if (stopAtPrompt?.test(rest)) {
        stoppedAtPrompt = true;
        stop();
      }
    });
    const run = runInPseudoTerminal(isWindows ? "npm.cmd" : "npm", args, {
      cwd,
      env,
      onOutput: (text) => {
        // Stripped before the lines are cut, so that colours and cursor movements neither reach
        // `onLine` nor hide a prompt.
        const plain = text.replaceAll(controlSequences, "");
        output += plain;
        pass(plain);
      },
    });
    const stopListening = signal ? onAbort(signal, stop) : () => {};
    const exitCode = await run.exited;
    stopListening();

    // A pseudo terminal has a single stream, so both outputs are the same text. `cancelled` looks
    // at the signal alone: a stop at a prompt is told by `stoppedAtPrompt`.
    return {
      exitCode,
      output,
      standardOutput: output,
      cancelled: signal?.aborted ?? false,
      stoppedAtPrompt,
    };
  };
});

/** Looks for a program whenever the PATH changes. */
const isInstalled = (program: string) => (di: Parameters<Parameters<typeof make>[1]>[0]) => {
  const path = di.inject(environmentVariableInjectionToken2, "PATH");
  const runProgram = di.inject(runProgramInjectionToken);
  const shell = di.inject(isWindowsInjectionToken);
  // Reading the PATH serves only to be told of its changes, and has to come before the `await`,
  // since MobX tracks just what is read synchronously. The value is undefined until the first
  // answer; later checks keep the previous answer until theirs is there.
  const { value } = asyncComputed<boolean | undefined>({
    getValueFromObservedPromise: async () => {
      path.get();

      return (await runProgram(program, ["--version"], { shell })).exitCode === 0;
    },
    valueWhenPending: undefined,
    betweenUpdates: "show-latest-value",
  });

  return computed(() => value.get());
};

export const npmIsInstalledInjectable = provide(npmIsInstalledInjectionToken, isInstalled("npm"));

export const gitIsInstalledInjectable = make("git-is-installed", isInstalled("git"));
