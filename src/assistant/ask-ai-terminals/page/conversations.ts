/*
 * Keeps two observable maps, keyed by session id, of the conversations that run in terminals and
 * of the cluster and tool each was established with. Writers go through remember and forget, which
 * change both maps in one action, so no observer sees a half-done change. Readers get a computed
 * list or single facts. The injectables at the end publish the list, and a way from a
 * conversation's id back to its session.
 */
import { computed, observable, runInAction } from "mobx";
import { getAskAiConversationId } from "#assistant/ask-ai-functions/contracts.ts";
import {
  askAiConversationRefsInjectionToken,
  askAiConversationsInjectionToken,
  type RunningAskAiConversation,
} from "#core/ask-ai/contracts.ts";
import { getPredictableIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";

type Conversation = Pick<RunningAskAiConversation, "directory" | "scopeIds">;
type Facts = { readonly clusterId: string; readonly aiToolKind: string };

/** The conversations that run in terminals, by the ids of their sessions. */
export const runningAskAiConversationsInjectable = make("running-ask-ai-conversations", (di) => {
  const conversations = observable.map<string, Conversation>([], { deep: false });
  const facts = observable.map<string, Facts>([], { deep: false });
  const getPredictableId = di.inject(getPredictableIdInjectionToken);

  return {
    remember: (sessionId: string, conversation: Conversation, newFacts?: Facts) =>
      runInAction(() => {
        conversations.set(sessionId, conversation);

        // Without new facts, those remembered earlier for the session stay as they are.
        if (newFacts) {
          facts.set(sessionId, newFacts);
        }
      }),

    forget: (sessionId: string) =>
      runInAction(() => {
        conversations.delete(sessionId);
        facts.delete(sessionId);
      }),

    // Undefined for a session that was forgotten or was remembered without facts; the listener
    // that runs conversations takes this to mean that the session has yet to be started.
    clusterOf: (sessionId: string) => facts.get(sessionId)?.clusterId,
    aiToolKindOf: (sessionId: string) => facts.get(sessionId)?.aiToolKind,

    all: computed(() =>
      Array.from(conversations, ([terminalSessionId, conversation]) => ({
        ...conversation,
        id: getAskAiConversationId(getPredictableId, conversation.directory),
        terminalSessionId,
      })),
    ),
  };
});

export const askAiConversationsOfTerminalsInjectable = getInjectable({
  id: "ask-ai-conversations-of-terminals",
  injectionToken: askAiConversationsInjectionToken,
  instantiate: (di) => di.inject(runningAskAiConversationsInjectable).all,
});

export const askAiConversationRefsInjectable = provide(
  askAiConversationRefsInjectionToken,
  (di) => {
    const { all } = di.inject(runningAskAiConversationsInjectable);

    return {
      // Ids are derived from directories and are not keys of the map, hence the search. A
      // conversation that does not run gives undefined.
      terminalSessionOf: ({ id }) => all.get().find((each) => each.id === id)?.terminalSessionId,
    };
  },
);
