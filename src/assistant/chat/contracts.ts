import { computed } from "mobx";
import { type ComponentType, createContext, use } from "react";
import {
  addExplicitContextComponentInjectionToken,
  type ContextVisualization,
  explicitContextsInjectionToken,
  visualizationComponentInAddExplicitContextInjectionToken,
  visualizationComponentInUserMessageInjectionToken,
} from "#core/ai-chat/contracts.ts";
import { contextPayloadMapperInjectionToken } from "#core/ai-engine/contracts.ts";
import {
  type ContextPart,
  getContextMessagePartKind,
  type SkillInvocationPart,
} from "#core/ai-engine/messages/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent } from "#core/container/components/injection-token-component.tsx";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** A conversation with its input. */
export const AiChat = getInjectionTokenComponent<{
  readonly conversationId: string;
  /** The kind of chat, whose skills and directives the conversation has. */
  readonly kind: string;
}>({ id: "ai-chat" });

export const aiChatContext = createContext<{ readonly conversationId: string } | undefined>(
  undefined,
);

/** The conversation that the component is in. */
export const useAiChatConversationId = (): string => {
  const chat = use(aiChatContext);

  if (!chat) {
    throw new Error("Tried to use the conversation of a chat in a component that is in none.");
  }

  return chat.conversationId;
};

/** The class of the Markdown that assistants write. */
export const aiChatAssistantMessageMarkdownKind = "ai-chat-assistant-message";

export type SkillMessageContentProps = {
  readonly part: SkillInvocationPart;
  readonly conversationId: string;
  readonly invocationParameters: unknown;
};

/** Says what a call of a skill does, by the kind of skill. */
export const skillMessageContentComponentInjectionToken = getInjectionToken<
  ComponentType<SkillMessageContentProps>
>({ id: "skill-message-content-component" });

/** Says what a call does when its skill has no words for that. */
export const DefaultSkillMessageContent = getInjectionTokenComponent<SkillMessageContentProps>({
  id: "default-skill-message-content",
});

/** The greeting while a model of a provider would answer, by the kind of provider. */
export const providerSpecificWelcomeMessageInjectionToken = getInjectionToken<ComponentType>({
  id: "provider-specific-welcome-message",
});

// What users add to their messages

/** The kinds of contexts that there are. */
export const explicitContextKindInjectionToken = getInjectionToken<string>({
  id: "explicit-context-kind",
});

/** All that the user has added to a conversation's next message. */
export const attachedContextsInjectionToken = getInjectionToken<
  { readonly get: () => readonly ContextPart[] },
  string
>({ id: "attached-contexts" });

type ContextProps = { readonly context: ContextPart };

/** A context by its name, or as its kind draws it. */
export const ExplicitContextVisualization = getInjectionTokenComponent<ContextProps>({
  id: "explicit-context-visualization",
});

export const ExplicitContextVisualizationButton = getInjectionTokenComponent<
  ContextProps & { readonly onClick: () => void }
>({ id: "explicit-context-visualization-button" });

export const ExplicitContextVisualizationWithRemove = getInjectionTokenComponent<
  ContextProps & { readonly onRemove: () => void }
>({ id: "explicit-context-visualization-with-remove" });

/**
 * Declares a kind of things that users can add to their messages:
 *
 *     export const podContext = getExplicitContextKindBunch<Pod>()({
 *       kind: "pod",
 *       name: "Pod",
 *       orderNumber: 10,
 *       getContextMessageContent: (di, pod) => `The user means the pod ${pod.name}.`,
 *     });
 */
export const getExplicitContextKindBunch =
  <Payload>() =>
  ({
    kind: kindText,
    name,
    orderNumber,
    getContextMessageContent,
    ComponentForAddExplicitContext: Component,
    VisualizationComponentInAddExplicitContext,
    VisualizationComponentInUserMessage,
  }: {
    readonly kind: string;
    readonly name: string;
    readonly orderNumber: number;
    /** What the model reads of it. */
    readonly getContextMessageContent: (di: Di, payload: Payload) => MaybePromise<string>;
    readonly ComponentForAddExplicitContext?: ComponentType<{ readonly conversationId: string }>;
    readonly VisualizationComponentInAddExplicitContext?: ComponentType<{
      readonly payload: Payload;
    }>;
    readonly VisualizationComponentInUserMessage?: ComponentType<{ readonly payload: Payload }>;
  }) => {
    const kind = getContextMessagePartKind<Payload>()(kindText);
    const explicitContextsToken = explicitContextsInjectionToken.for(kind);

    const getVisualization = (
      id: string,
      token: typeof visualizationComponentInUserMessageInjectionToken,
      Visualization: ComponentType<{ readonly payload: Payload }> | undefined,
    ) =>
      Visualization &&
      getInjectable({
        id: `${id}(${kind})`,
        injectionToken: token.for(kind),
        instantiate: () => Visualization as ContextVisualization,
      });

    return getInjectableBunch({
      createContextMessagePart: (payload: Payload): ContextPart<Payload> => ({ kind, payload }),
      /** A token, which is not registered. */
      explicitContextsToken,
      kind: getInjectable({
        id: `explicit-context-kind(${kind})`,
        injectionToken: explicitContextKindInjectionToken,
        instantiate: (): string => kind,
      }),
      payloadMapper: getInjectable({
        id: `context-payload-mapper-for-kind(${kind})`,
        injectionToken: contextPayloadMapperInjectionToken.for(kind),
        instantiate: (di) => (payload: Payload) => getContextMessageContent(di, payload),
      }),
      inUserMessage: getVisualization(
        "visualization-component-in-user-message",
        visualizationComponentInUserMessageInjectionToken,
        VisualizationComponentInUserMessage,
      ),
      whileWriting: getVisualization(
        "visualization-component-in-add-explicit-context",
        visualizationComponentInAddExplicitContextInjectionToken,
        VisualizationComponentInAddExplicitContext,
      ),
      choice:
        Component &&
        getInjectable({
          id: `component-for-add-explicit-context(${kind})`,
          injectionToken: addExplicitContextComponentInjectionToken.for(kind),
          instantiate: () => ({ name, orderNumber, Component }),
        }),
      explicitContexts: getInjectable({
        id: `explicit-contexts-for-kind-injectable(${kind})`,
        injectionToken: explicitContextsToken,
        lifecycle: getKeyedSingletonLifecycle<string>(),
        instantiate: (di, conversationId) => {
          const attached = di.inject(attachedContextsInjectionToken, conversationId);

          return computed(() =>
            attached
              .get()
              .filter((context) => context.kind === kind)
              .map(({ payload }) => payload),
          );
        },
      }),
    });
  };
