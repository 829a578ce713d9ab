/*
 * Renders a terminal for the user's AI tool inside another view, or a panel that leads to the
 * preferences until a tool is chosen and configured. When the terminal asks for its startup, the
 * session is established through a singleton keyed by session id, which prepares the folder, the
 * environment and the commands. A failure removes that singleton before the error is passed on, so
 * a later start can try again.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { AskAiTerminal } from "#core/ask-ai/contracts.ts";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, lifecycleEnum, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { Terminal2 } from "#terminal/general-terminals/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Span } from "#ui/elements/elements.ts";
import {
  aiToolIsConfiguredInjectionToken,
  effectiveAiToolDisplayNameInjectionToken,
  effectiveAiToolKindInjectionToken,
  externalToolsPreferencePageId,
  selectedAiToolCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { showPreferencesInjectionToken } from "#workspace/preferences/contracts.ts";
import { getConversationFolder } from "../folders.ts";
import { askAiLinkHandlerKind } from "./links.ts";
import { establishAskAiSessionInjectable } from "./prepare-conversation.ts";

// Conversations inside the views of others

export const inlineAskAiToolIsReadyInjectable = make("inline-ask-ai-tool-is-ready", async (di) => {
  // Both cells are awaited before the computed is made, since a computed cannot wait. Afterwards
  // it follows changes of either one, so the panel gives way to the terminal as soon as a tool is
  // set up.
  const command = await di.inject(selectedAiToolCommandInjectionToken);
  const isConfigured = await di.inject(aiToolIsConfiguredInjectionToken);

  return computed(() => command.get() !== undefined && isConfigured.get());
});

type InlineSession = {
  readonly sessionId: string;
  readonly clusterId: string;
  readonly scopeIds?: ScopeIds | undefined;
  readonly prompt?: string | undefined;
  readonly context?: string | undefined;
};

/** Established once, however often it is shown. */
export const inlineAskAiSessionInjectable = getInjectable({
  id: "inline-ask-ai-session",
  lifecycle: lifecycleEnum.keyedSingleton({
    // Only the session id counts. A second request with the same id but another prompt, context or
    // cluster gets the session that the first one established.
    getInstanceKey: (_di, { sessionId }: InlineSession) => sessionId,
  }),
  instantiate: async (di, { sessionId, clusterId, scopeIds, prompt, context }: InlineSession) => {
    // Read once, not observed: the session keeps the tool that was in effect when it was
    // established, even if the user chooses another one later.
    const aiToolKind = (await di.inject(effectiveAiToolKindInjectionToken)).get();
    const cwd = getConversationFolder(
      di.inject(joinPathsInjectionToken),
      di.inject(homeDirectoryInjectionToken),
      { clusterId, sessionId },
    );
    const session = await di.inject(establishAskAiSessionInjectable)({
      sessionId,
      cwd,
      clusterId,
      aiToolKind,
      prompt,
      extraSystemPrompt: context,
      startedBy: scopeIds,
    });
    // Reached only after the session was established, and inside the singleton, so a failed
    // attempt is not told and showing the same conversation again is not counted twice.
    di.inject(tellTelemetryInjectionToken)({
      name: "orvex",
      action: "create-ai-chat-tab",
      userInteraction: true,
      params: { source: "extension-terminal", clusterId, aiToolKind },
    });

    return { cwd, session };
  },
});

/** Failures are the terminal's to show, and the next try is made by who asks next. */
export const startInlineConversationInjectable = make(
  "start-inline-ask-ai-conversation",
  (di) => async (inlineSession: InlineSession) => {
    try {
      const { cwd, session } = await di.inject(inlineAskAiSessionInjectable, inlineSession);

      // What the session calls prompts are run as commands here: one begins the conversation, the
      // other goes on with it. Either may be undefined if the tool offers no command or building
      // it failed.
      return {
        title: (await di.inject(effectiveAiToolDisplayNameInjectionToken)).get() ?? "AI",
        workingDirectory: cwd,
        environment: session.env,
        command: session.initialPrompt,
        resumeCommand: session.resumePrompt,
        endsAll: true,
      };
    } catch (error) {
      // The singleton would go on handing out the same rejected promise, and every later start of
      // this session would fail with the old error. The key must be the one that getInstanceKey
      // returns.
      di.purge(inlineAskAiSessionInjectable, inlineSession.sessionId);
      throw error;
    }
  },
);

const Conversation = observer((session: InlineSession) => {
  const isReady = useInject(inlineAskAiToolIsReadyInjectable).get();
  const start = useInject(startInlineConversationInjectable);
  const showPreferences = useInject(showPreferencesInjectionToken);

  // The key has React mount a new terminal when the session id changes, rather than pass another
  // session to the one already there. The startup is given as a function, so nothing is
  // established before the terminal calls it.
  return isReady ? (
    <Terminal2
      key={session.sessionId}
      sessionId={session.sessionId}
      getStartup={() => start(session)}
      linkHandlerKind={askAiLinkHandlerKind}
    />
  ) : (
    <InfoPanel>
      <Span>Choose an AI tool to talk with it here.</Span>
      <Button
        primary
        label="Choose an AI tool"
        $onClick={() => showPreferences(externalToolsPreferencePageId)}
      />
    </InfoPanel>
  );
});

export const askAiTerminalInjectable = getInjectable({
  id: "ask-ai-terminal",
  injectionToken: AskAiTerminal,
  tags: [applicationWindowOnly],
  instantiate: () => Conversation,
});
