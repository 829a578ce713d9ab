/*
 * Keeps the facts of the conversations in tabs and turns them into running terminals. When a
 * terminal asks for its startup, the tab is looked up by session id, its folder is worked out, and
 * the session is established there. The result holds one command for a first start and another for
 * resuming.
 */
import { observable } from "mobx";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Terminal2, type TerminalStartup } from "#terminal/general-terminals/contracts.ts";
import { getConversationFolder } from "../folders.ts";
import { askAiLinkHandlerKind } from "./links.ts";
import { establishAskAiSessionInjectable } from "./prepare-conversation.ts";

/** The facts that a conversation was opened with. The id of its tab is that of its terminal session. */
export type AskAiTab = {
  readonly clusterId: string;
  readonly aiToolKind: string;
  readonly title: string;
  readonly prompt?: string | undefined;
  readonly extraSystemPrompt?: string | undefined;
  readonly startedBy?: ScopeIds | undefined;
};

/**
 * Keyed by session id. With `deep: false` the map observes its entries but not the fields inside
 * them, so a change to a tab has to replace its whole entry.
 */
export const askAiTabsInjectable = make("ask-ai-tabs", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ask-ai", "tabs"],
    observable.map<string, AskAiTab>([], { deep: false }),
    isObject,
  ),
);

/** Prepares the conversation of a tab, in whatever window it is to be shown. */
export const startConversationOfTabInjectable = make(
  "start-ask-ai-conversation-of-tab",
  (di) =>
    async (sessionId: string): Promise<TerminalStartup> => {
      // Waits for the stored tabs to load. Looked up earlier, a tab from a previous run would seem
      // unknown.
      const tab = (await di.inject(askAiTabsInjectable).promise()).get(sessionId);

      if (!tab) {
        throw new Error("It is not known any more what this conversation was about.");
      }

      // Worked out from the two ids and not stored, so a resumed session comes back to the same
      // folder.
      const cwd = getConversationFolder(
        di.inject(joinPathsInjectionToken),
        di.inject(homeDirectoryInjectionToken),
        { clusterId: tab.clusterId, sessionId },
      );
      const { env, initialPrompt, resumePrompt } = await di.inject(establishAskAiSessionInjectable)(
        { ...tab, sessionId, cwd },
      );

      return {
        title: tab.title,
        workingDirectory: cwd,
        environment: env,
        command: initialPrompt,
        resumeCommand: resumePrompt,
        endsAll: true,
      };
    },
);

export const ConversationOfTab = ({ sessionId }: { readonly sessionId: string }) => {
  const start = useInject(startConversationOfTabInjectable);

  // The `key` makes React build a new terminal for another session instead of reusing the present
  // one.
  return (
    <Terminal2
      key={sessionId}
      sessionId={sessionId}
      getStartup={() => start(sessionId)}
      linkHandlerKind={askAiLinkHandlerKind}
    />
  );
};
