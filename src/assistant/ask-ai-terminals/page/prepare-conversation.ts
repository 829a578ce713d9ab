/*
 * Turns a session's cluster, folder and tool into what a terminal needs to run it: an environment,
 * a command to begin and a command to resume. The commands are looked up by the kind of the tool
 * and the family of the user's shell, then built with the folder and the prompt. The session is
 * remembered as running only once the cluster's environment has turned out to hold a kubeconfig.
 */
import type { ScopeIds } from "#core/container/alias.ts";
import { resolveForShell } from "#core/container/for-shells.ts";
import { make } from "#core/container/injectable.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { cliEnvironmentInjectionToken } from "#shell/command-line/contracts.ts";
import { requestClusterShellEnvInjectionToken } from "#terminal/environment/contracts.ts";
import {
  type AiToolCommand,
  type AiToolCommandOptions,
  getAiCommandForTerminalInjectionToken,
  getResumeAiCommandForTerminalInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { writeAiToolContextFilesInjectable } from "./context-files.ts";
import { runningAskAiConversationsInjectable } from "./conversations.ts";

/** How a tool starts in the user's shell, and how it goes on. */
export const aiCommandsForKindInjectable = make("ai-commands-for-kind", (di) => {
  const userShell = di.inject(userShellInjectionToken);

  return (kind: string) => {
    const find = (token: typeof getAiCommandForTerminalInjectionToken) => {
      const cells = di.injectMany(token.for(kind));

      // A kind with nothing registered gives undefined, which build passes over with its optional
      // call. The shell is read at each lookup, so a change of the user's shell counts from the
      // next conversation on.
      return cells.length > 0
        ? resolveForShell(cells, shellFamilyOf(detectShellType(userShell.get())))
        : undefined;
    };

    return {
      getCliCommand: find(getAiCommandForTerminalInjectionToken),
      getResumeCliCommand: find(getResumeAiCommandForTerminalInjectionToken),
    };
  };
});

type AskAiSession = {
  readonly sessionId: string;
  readonly cwd: string;
  readonly clusterId: string;
  readonly aiToolKind: string;
  readonly prompt?: string | undefined;
  readonly extraSystemPrompt?: string | undefined;
  readonly startedBy?: ScopeIds | undefined;
};

/** Prepares a conversation for the terminal that is to run it. */
export const establishAskAiSessionInjectable = make("establish-ask-ai-session", (di) => {
  const build = async (command: AiToolCommand | undefined, options: AiToolCommandOptions) => {
    try {
      // An empty command is turned into undefined. The fallback for resuming below tests with
      // "??", which would let an empty text through as if it were a command.
      return (await command?.(options)) || undefined;
    } catch {
      // The user gets his shell, and sees there that nothing runs.
      return undefined;
    }
  };

  return async (session: AskAiSession) => {
    const { sessionId, cwd, clusterId, aiToolKind, prompt, extraSystemPrompt, startedBy } = session;
    const commands = di.inject(aiCommandsForKindInjectable)(aiToolKind);
    // Awaited ahead of the rest because the context files depend on it: without a command to begin
    // with, the last entry of the list below is undefined and no files are written.
    const initialPrompt = await build(commands.getCliCommand, { prompt, dir: cwd });

    // The user waits for his tool, and none of these needs the others.
    const [environment, resumePrompt] = await Promise.all([
      di.inject(requestClusterShellEnvInjectionToken)(clusterId),
      build(commands.getResumeCliCommand, { dir: cwd }),
      initialPrompt &&
        di.inject(writeAiToolContextFilesInjectable)({
          dir: cwd,
          clusterId,
          extraSystemPrompt,
          startedBy,
        }),
    ]);

    // The tool would work on whatever cluster the user's own kubeconfig leads to.
    if (!environment.KUBECONFIG) {
      throw new Error(
        "There is no kubeconfig for this cluster, so no AI tool can be asked about it.",
      );
    }

    // Stands after the check, so a session that failed for want of a kubeconfig is neither listed
    // as running nor taken for one already started.
    di.inject(runningAskAiConversationsInjectable).remember(
      sessionId,
      { directory: cwd, scopeIds: startedBy },
      { clusterId, aiToolKind },
    );

    // Later entries win: the command line's variables replace those of the cluster, and
    // FORCE_HYPERLINK replaces both. Programs that honour it write terminal hyperlinks even where
    // they do not detect support for them. A tool without a command to resume is started anew in
    // the same folder, without the prompt, so that the question is not asked a second time.
    return {
      env: {
        ...environment,
        ...di.inject(cliEnvironmentInjectionToken).get(),
        FORCE_HYPERLINK: "1",
      },
      initialPrompt,
      resumePrompt: resumePrompt ?? (await build(commands.getCliCommand, { dir: cwd })),
    };
  };
});
