import type { Di, Di2 } from "#core/container/di.ts";
import { shellQuote, shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import type { ShellFamily } from "#core/utilities/shells/shells.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { cliSocketInjectionToken } from "#shell/command-line/contracts.ts";
import {
  type AiToolCommandOptions,
  openInExternalTerminalOfChoiceInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { quotedForEveryShell } from "#workspace/ai-tools/declaring/contracts.ts";

// What most AI tools need to declare their commands

/** Writes a command line: `({ quote, prompt }) => (prompt ? `ask ${quote(prompt)}` : "ask")` */
export type WriteAiToolCommand = (options: {
  readonly quote: (text: string) => string;
  /** The user's first one, if there is any. */
  readonly prompt?: string | undefined;
  /** Where functions are called. Tools with a sandbox must be told to let it through. */
  readonly socketPath: string;
}) => string;

/** Builds a command in all shells alike. */
export const builtBy = (write: WriteAiToolCommand, quote = shellQuote) => ({
  consumptions: [cliSocketInjectionToken],
  instantiate:
    (di: Di2<typeof cliSocketInjectionToken>) =>
    () =>
    ({ prompt }: AiToolCommandOptions) =>
      write({
        quote,
        prompt: prompt || undefined,
        socketPath: di.inject(cliSocketInjectionToken)().get().path,
      }),
});

/** Builds a command for each shell. */
export const launchedBy = (write: WriteAiToolCommand) =>
  quotedForEveryShell((quote) => builtBy(write, quote));

const joinAlternatives: Readonly<Record<ShellFamily, (first: string, second: string) => string>> = {
  posix: (first, second) => `${first} || ${second}`,
  fish: (first, second) => `${first} || ${second}`,
  cmd: (first, second) => `${first} || ${second}`,
  // Older ones know no "||".
  powershell: (first, second) => `${first}; if (-not $?) { ${second} }`,
};

/** Goes on with the last conversation, and starts one only when that fails. */
export const resumingElseLaunching = (resume: WriteAiToolCommand, launch: WriteAiToolCommand) => {
  const getFor = (family: ShellFamily) =>
    builtBy(
      ({ prompt: _, ...options }) => joinAlternatives[family](resume(options), launch(options)),
      shellQuoteByFamily[family],
    );

  return {
    posix: getFor("posix"),
    fish: getFor("fish"),
    cmd: getFor("cmd"),
    powershell: getFor("powershell"),
  };
};

/** Starts a tool in a terminal outside the application: that of the user's choice, if he has made one. */
export const inExternalTerminal = (title: string, write: WriteAiToolCommand) =>
  quotedForEveryShell(
    (quote) =>
      (di: Di, { prompt, dir, env }: AiToolCommandOptions) =>
        di.inject(openInExternalTerminalOfChoiceInjectionToken)({
          command: write({
            quote,
            prompt: prompt || undefined,
            socketPath: di.inject(cliSocketInjectionToken).get().path,
          }),
          dir,
          env,
          shell: di.inject(userShellInjectionToken).get(),
          title,
        }),
  );

/** Takes a tool for installed where its program is on the PATH, and else says that it isn't. */
export const detectedOnPath = (executable: string, description: string) => {
  const check = () => `command -v ${executable}`;

  return {
    getAiToolIsInstalledCliCommand: {
      macos: check,
      linux: check,
      windows: () => `where ${executable}`,
    },
    Description: ({ isInstalled }: { readonly isInstalled: boolean }) =>
      isInstalled
        ? description
        : `CLI-command "${executable}" not found in PATH, click "Install" for instructions.`,
  };
};
