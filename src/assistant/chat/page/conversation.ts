/*
 * Holds the state of each conversation and derives from it what the chat shows. Messages, skill
 * calls, token usage, settings and the draft are persisted under keys of the conversation; answers
 * in progress, added contexts and cancellers live in memory only. Persisted values can be
 * undefined until they are loaded, so reading them needs a fallback, while writing first waits for
 * the loading. The smaller injectables at the end work on parts of the one object per
 * conversation, so they share the same state.
 */
import { autorun, computed, observable, runInAction } from "mobx";
import {
  addExplicitContextInjectionToken,
  aiChatModeIdForAskMode,
  aiChatModeInjectionToken,
  cancelConversationInjectionToken,
  conversationMessagesInjectionToken,
  hasValidConfiguredProfileInjectionToken,
  resetConversationInjectionToken,
  setIsolatedAiChatModeInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  type AiProfile,
  aiProfilesInjectionToken,
  aiProfileValidatorInjectionToken,
  type TokenUsage,
} from "#core/ai-engine/contracts.ts";
import type { ChatMessage, ContextPart } from "#core/ai-engine/messages/contracts.ts";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  getPersistedInjectionToken,
  toStorageKeySegment,
} from "#storage/persisted-state/contracts.ts";
import { attachedContextsInjectionToken } from "../contracts.ts";

/** A call that has succeeded has none. */
export type SkillCallStatus = "confirmation-required" | "pending" | "denied" | "failure";

/**
 * The map of calls watches its entries by reference only, so a new status needs a new object under
 * the same id.
 */
export type SkillCall = {
  readonly skill: { readonly name: string; readonly description: string };
  readonly invocation: { readonly id: string; readonly parameters: unknown };
  readonly status?: SkillCallStatus | undefined;
  /** Why it has failed. */
  readonly errorMessage?: string | undefined;
};

type Settings = {
  readonly profileId?: string;
  readonly modeId?: string;
  /** The model reads nothing before the message of this id. */
  readonly firstReadMessageId?: string;
};

/**
 * Whoever injects the same conversation id gets the same instance, on which all sharing of state
 * here rests.
 */
const keyed = getKeyedSingletonLifecycle<string>();

/** The profiles that could answer now. */
export const usableProfilesInjectable = make("usable-ai-profiles", (di) => {
  const profiles = di.inject(aiProfilesInjectionToken);
  const injectMany = di.inject(computedInjectManyInjectionToken);

  // A provider without any validator counts as usable, as every is true for an empty list. The
  // verdicts are read inside the computed value below, so it follows them when they change.
  const isUsable = ({ aiProviderKind, aiProviderInstanceId }: AiProfile) =>
    injectMany(aiProfileValidatorInjectionToken.for(aiProviderKind), aiProviderInstanceId)
      .get()
      .every((isValid) => isValid.get());

  return computed(() => profiles.get().filter(isUsable));
});

export const hasValidConfiguredProfileInjectable = provide(
  hasValidConfiguredProfileInjectionToken,
  (di) => {
    const profiles = di.inject(usableProfilesInjectable);

    return computed(() => profiles.get().length > 0);
  },
);

export const lastProfileInjectable = make("last-ai-profile-of-chats", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-chat", "last-profile"],
    observable.box("", { deep: false }),
  ),
);

/** All that is known of a conversation. What has been said outlives the window. */
export const conversationInjectable = getInjectable({
  id: "ai-conversation",
  lifecycle: keyed,
  instantiate: (di, conversationId: string) => {
    const getPersisted = di.inject(getPersistedInjectionToken);
    const usableProfiles = di.inject(usableProfilesInjectable);
    const lastProfile = di.inject(lastProfileInjectable);
    const modes = di.inject(computedInjectManyInjectionToken)(aiChatModeInjectionToken);
    const keyOf = (name: string) => ["ai-chat", toStorageKeySegment(conversationId), name];

    const said = getPersisted(
      keyOf("messages"),
      observable.array<ChatMessage>([], { deep: false }),
      isObject,
    );
    const calls = getPersisted(
      keyOf("calls"),
      observable.map<string, SkillCall>([], { deep: false }),
      isObject,
    );
    const usage = getPersisted(
      keyOf("usage"),
      observable.map<string, Pick<TokenUsage, "inputTokens" | "outputTokens">>([], { deep: false }),
      isObject,
    );
    const settings = getPersisted(keyOf("settings"), observable.box<Settings>({}, { deep: false }));

    // Gives the containers to write to, once all five are there. If one fails to load, the whole
    // promise is rejected. The draft is not waited for.
    const untilLoaded = async () => {
      const [messages, callsById, usageById, choices, last] = await Promise.all([
        said.promise(),
        calls.promise(),
        usage.promise(),
        settings.promise(),
        lastProfile.promise(),
      ]);

      return { messages, calls: callsById, usage: usageById, settings: choices, last };
    };

    const change = async (changes: Settings) => {
      const loaded = await untilLoaded();
      // The settings are read only after the waiting, right before they are set, so two quick
      // changes both last: a modeId and then a profileId give an object with both.
      runInAction(() => loaded.settings.set({ ...loaded.settings.get(), ...changes }));
    };

    const draft = observable.box("");
    const keptDraft = getPersisted(keyOf("draft"), observable.box("", { deep: false }));
    void keptDraft.promise().then((kept) => {
      // What the user has typed meanwhile counts.
      runInAction(() => draft.set(draft.get() || kept.get()));
      // The copying back starts only after the kept draft has been taken over. Started sooner, it
      // would write the still empty draft over it.
      autorun(() => {
        // Has to be read out here: what an action reads is not tracked, and the autorun would not
        // run again.
        const text = draft.get();
        runInAction(() => kept.set(text));
      });
    });

    // The writer of an answer looks it up with indexOf, which needs the very object that was put
    // in. A deep array would hold observable copies instead.
    const answers = observable.array<ChatMessage>([], { deep: false });
    const attached = observable.array<ContextPart>([], { deep: false });

    return {
      untilLoaded,
      /** False until it is known what was said before. */
      isLoaded: said.isInitialized,
      messages: computed((): readonly ChatMessage[] => said.reactive.current()?.slice() ?? []),
      /** The answers that are being written. */
      answers,
      getCall: (callId: string) => calls.reactive.current()?.get(callId),
      getUsage: (messageId: string) => usage.reactive.current()?.get(messageId),
      firstReadMessageId: computed(() => settings.reactive.current()?.get().firstReadMessageId),
      isAnswering: computed(() => answers.length > 0),
      /** What ends each of its sends, and then waits until it has ended. */
      cancellers: new Set<() => Promise<void>>(),
      attached,
      /** What the user has not sent yet. */
      draft,

      profile: computed(() => {
        const profiles = usableProfiles.get();
        const chosen =
          settings.reactive.current()?.get().profileId || lastProfile.reactive.current()?.get();

        // If b is chosen and only a and c are usable, in this order, the result is a, yet b stays
        // stored and returns once it is usable again. Without any usable profile it is undefined.
        return profiles.find(({ id }) => id === chosen) ?? profiles[0];
      }),

      mode: computed(() => {
        const id = settings.reactive.current()?.get().modeId ?? aiChatModeIdForAskMode;

        // A stored id that no mode has gives undefined, not the ask mode.
        return modes.get().find((mode) => mode.id === id);
      }),

      chooseMode: (modeId: string) => change({ modeId }),
      readFrom: (firstReadMessageId: string) => change({ firstReadMessageId }),

      chooseProfile: async (profileId: string) => {
        await change({ profileId });
        // Conversations without a choice of their own follow the last one, so this can change
        // their profile too.
        const last = await lastProfile.promise();
        runInAction(() => last.set(profileId));
      },

      /** The model stays, as that is what the user has chosen last. */
      clear: async () => {
        const loaded = await untilLoaded();

        // One action, so that no observer sees the messages gone but their calls still there. The
        // draft stays, and the mode falls back to the ask mode.
        runInAction(() => {
          loaded.messages.clear();
          loaded.calls.clear();
          loaded.usage.clear();
          loaded.settings.set({});
          attached.clear();
        });
      },
    };
  },
});

export const conversationMessagesInjectable = getInjectable({
  id: "conversation-messages",
  injectionToken: conversationMessagesInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => di.inject(conversationInjectable, conversationId).messages,
});

export const attachedContextsInjectable = getInjectable({
  id: "attached-contexts",
  injectionToken: attachedContextsInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => {
    const { attached } = di.inject(conversationInjectable, conversationId);

    return computed(() => attached.slice());
  },
});

export const addExplicitContextInjectable = getInjectable({
  id: "add-explicit-context",
  injectionToken: addExplicitContextInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => {
    const { attached } = di.inject(conversationInjectable, conversationId);

    return (context) => runInAction(() => void attached.push(context));
  },
});

export const setIsolatedAiChatModeInjectable = getInjectable({
  id: "set-isolated-ai-chat-mode",
  injectionToken: setIsolatedAiChatModeInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => {
    const { chooseMode } = di.inject(conversationInjectable, conversationId);

    return (modeId) => void chooseMode(modeId);
  },
});

export const cancelConversationInjectable = getInjectable({
  id: "cancel-conversation",
  injectionToken: cancelConversationInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => {
    const { cancellers } = di.inject(conversationInjectable, conversationId);

    return async () => {
      // All are called before any is waited for, and with none it ends at once. One that fails
      // makes the whole call fail.
      await Promise.all(Array.from(cancellers, (cancel) => cancel()));
    };
  },
});

export const resetConversationInjectable = getInjectable({
  id: "reset-conversation",
  injectionToken: resetConversationInjectionToken,
  lifecycle: keyed,
  instantiate: (di, conversationId) => {
    const cancel = di.inject(cancelConversationInjectionToken, conversationId);
    const { clear } = di.inject(conversationInjectable, conversationId);

    return async () => {
      // The sends have to end first, since one still running could write its answer into the
      // emptied conversation. If cancelling fails, nothing is cleared.
      await cancel();
      await clear();
    };
  },
});
