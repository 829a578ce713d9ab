/*
 * Gathers what the model is told besides the user's own words: directives for the whole
 * conversation and contexts for a single message. Both functions collect contributions through
 * tokens narrowed by the kind of chat and wait for them in parallel. They differ in failure: a
 * rejected directive rejects the whole gathering, while a rejected context is logged and left out.
 */
import {
  type AiConversationKey,
  implicitMessageContextInjectionToken,
  outputFormattingDirectiveInjectionToken,
  universalAiChatKind,
  universalAiProviderKind,
} from "#core/ai-chat/contracts.ts";
import {
  type AiDirective,
  type AiProfile,
  aiDirectiveInjectionToken,
  aiSkillDirectiveInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";

/** The directives that a model reads before a conversation, in their order. */
export const getDirectivesInjectable = make(
  "get-ai-directives-of-chat",
  (di) =>
    async (chat: {
      readonly kind: string;
      readonly modeId: string;
      readonly profile: AiProfile;
      readonly skillKinds: readonly string[];
    }): Promise<readonly AiDirective[]> => {
      const { kind, modeId, profile, skillKinds } = chat;
      const { aiProviderKind, aiProviderInstanceId } = profile;
      const ofEveryChat = aiDirectiveInjectionToken.for(universalAiChatKind);
      const ofThisChat = aiDirectiveInjectionToken.for(kind);

      // Four tokens cross this chat or every chat with this provider or every provider, and only
      // the one for this chat with every provider is narrowed further by mode. Each skill adds its
      // own token, so a skill that is not offered brings no directives. Every contribution is
      // instantiated for the provider instance of the profile.
      const directives = await Promise.all(
        [
          ofEveryChat.for(universalAiProviderKind),
          ofEveryChat.for(aiProviderKind),
          ofThisChat.for(universalAiProviderKind).for(modeId),
          ofThisChat.for(aiProviderKind),
          ...skillKinds.map((skill) => aiSkillDirectiveInjectionToken.for(skill)),
        ].flatMap((token) => di.injectMany(token, aiProviderInstanceId)),
      );

      // Formatting contributions are plain functions, so they are wrapped to look like directives
      // and sorted with them under order number 10. The text is asked for when `getContent` is
      // called, not here, and a missing text becomes an empty one.
      const formatting = di
        .injectMany(outputFormattingDirectiveInjectionToken)
        .map((getText) => ({ orderNumber: 10, getContent: () => getText() ?? "" }));

      return orderByOrderNumber([...directives, ...formatting]);
    },
);

/** The contexts that a kind of chat gives the model with each message. */
export const getImplicitContextsInjectable = make(
  "get-implicit-contexts-of-chat",
  (di) =>
    async ({ conversationId, kind }: AiConversationKey): Promise<readonly string[]> => {
      const logError = di.inject(logErrorInjectionToken);
      // The catch sits on each promise and not on `Promise.all`, so one rejection costs one
      // context and the others still arrive.
      const texts = await Promise.all(
        di
          .injectMany(implicitMessageContextInjectionToken.for(kind), conversationId)
          .map((getContext) =>
            getContext().catch((error) => {
              logError("[AI CHAT]: A context of a message could not be had", error);

              return undefined;
            }),
          ),
      );

      // Drops failed and empty texts alike: `["a", "", undefined]` becomes `["a"]`.
      return texts.flatMap((text) => text || []);
    },
);
