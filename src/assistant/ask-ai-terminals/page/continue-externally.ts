/*
 * Reopens a running conversation in the external terminal of the user's choice. It first finds out
 * how to resume the session, looking in three places in turn: what is known of sessions elsewhere,
 * the stored tabs, and the conversations inside views. From the folder, resume command and
 * variables found there it builds a command line and spawns it detached. Whatever fails on the way
 * is thrown and ends as one notification that names the tool.
 */
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import {
  type TerminalResumption,
  terminalSessionsElsewhereInjectionToken,
} from "#terminal/general-terminals/contracts.ts";
import { spawnDetachedOnHostInjectionToken } from "#terminal/programs/contracts.ts";
import {
  aiToolDisplayNameInjectionToken,
  openInExternalTerminalOfChoiceInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { askAiTabsInjectable, startConversationOfTabInjectable } from "./conversation.tsx";
import { runningAskAiConversationsInjectable } from "./conversations.ts";
import { inlineAskAiSessionInjectable } from "./inline-conversations.tsx";

/** The name of the tool that a session runs. */
export const toolNameOfSessionInjectable = make("ai-tool-name-of-session", (di) => {
  // The result is undefined when no display name is registered for the kind of the session, so
  // callers need a wording of their own for that.
  const { aiToolKindOf } = di.inject(runningAskAiConversationsInjectable);

  return (sessionId: string): string | undefined =>
    di.injectMany(aiToolDisplayNameInjectionToken.for(aiToolKindOf(sessionId)))[0];
});

/**
 * What a tool needs beside what it finds there anyway. The rest of the user's variables would stand in a command
 * line, where everybody on the computer reads it.
 */
const pickVariables = (environment: EnvironmentVariables = {}): EnvironmentVariables =>
  Object.fromEntries(
    ["KUBECONFIG", "PATH", "NO_PROXY", "OSTREL_CLI_API_SOCKET", "FORCE_HYPERLINK"].flatMap(
      (name) => (environment[name] === undefined ? [] : [[name, environment[name]]]),
    ),
  );

/** Goes on with the conversation of a terminal in one outside the application. */
export const openConversationExternallyInjectable = make(
  "open-ask-ai-conversation-externally",
  (di) => {
    const findResumption = async (sessionId: string): Promise<TerminalResumption> => {
      const elsewhere = di.inject(terminalSessionsElsewhereInjectionToken).resumptionOf(sessionId);

      // Both parts are needed to resume. A record with only one of them is passed over, and the
      // search goes on with the tabs.
      if (elsewhere?.workingDirectory && elsewhere.resumeCommand) {
        return elsewhere;
      }

      const tabs = await di.inject(askAiTabsInjectable).promise();

      // Asked first because preparing an unknown tab throws, whereas a session without a tab may
      // still be an inline one.
      if (tabs.has(sessionId)) {
        // A startup calls its variables `environment`, a resumption `env`. The rest already
        // carries `workingDirectory` and `resumeCommand` under the right names.
        const { environment, ...startup } = await di.inject(startConversationOfTabInjectable)(
          sessionId,
        );

        return { ...startup, env: environment };
      }

      const clusterId = di.inject(runningAskAiConversationsInjectable).clusterOf(sessionId);

      // Nothing knows the session. The empty result makes `open` throw its error about having
      // nothing to resume with.
      if (clusterId === undefined) {
        return {};
      }

      // It runs inside a view, which has established it.
      const inline = await di.inject(inlineAskAiSessionInjectable, { sessionId, clusterId });

      return {
        workingDirectory: inline.cwd,
        resumeCommand: inline.session.resumePrompt,
        env: inline.session.env,
      };
    };

    const open = async (sessionId: string) => {
      const { workingDirectory, resumeCommand, env } = await findResumption(sessionId);

      if (!workingDirectory || !resumeCommand) {
        throw new Error("the conversation has nothing to resume it with");
      }

      const tabs = await di.inject(askAiTabsInjectable).promise();
      // Given `KUBECONFIG` and `HOME`, `pickVariables` passes on `KUBECONFIG` alone. Inline
      // conversations have no tab to take a title from, hence `AI`.
      const command = await di.inject(openInExternalTerminalOfChoiceInjectionToken)({
        command: resumeCommand,
        dir: workingDirectory,
        env: pickVariables(env),
        shell: di.inject(userShellInjectionToken).get(),
        title: tabs.get(sessionId)?.title ?? "AI",
      });
      const started = await di.inject(spawnDetachedOnHostInjectionToken)(command);

      // A spawn that fails resolves with a reason, which has to be thrown to reach the
      // notification.
      if (!started.ok) {
        throw new Error(started.reason);
      }
    };

    return async ({ sessionId, uiOrigin }: { sessionId: string; uiOrigin: string }) => {
      // Told before the attempt, so openings that fail are counted too.
      di.inject(tellTelemetryInjectionToken)({
        name: "orvex",
        action: "open-externally",
        userInteraction: true,
        params: { uiOrigin },
      });

      try {
        // The failure is used up here: the promise resolves all the same, and a caller can't tell
        // from it whether a terminal opened.
        await open(sessionId);
      } catch (error) {
        const toolName = di.inject(toolNameOfSessionInjectable)(sessionId) ?? "the AI tool";
        di.injectMany(showErrorNotificationInjectionToken)[0]?.(
          `Could not open ${toolName} in an external terminal: ${formatUnknownError(error)}`,
        );
      }
    };
  },
);
