import type { ProviderV3, SharedV3ProviderOptions } from "@ai-sdk/provider";
import type { IComputedValue } from "mobx";
import { getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  getInjectionToken,
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { ChatMessage } from "./messages/contracts.ts";

// What models can be reached, what they may do, and what they are told. Features of every floor add to it.

declare const isKindOf: unique symbol;

type KindOf<What extends string> = TypedSpecifier<{ readonly [isKindOf]: What }, string>;

/** The maker of models, such as "openai". */
export type AiProviderKind = KindOf<"ai-provider">;
/** A kind of skill, which is also the name that models call it by. */
export type AiSkillKind = KindOf<"ai-skill">;

export const getAiProviderKind = () => (kind: string) =>
  getTypedSpecifier<{ readonly [isKindOf]: "ai-provider" }>()(kind);

export const getAiSkillKind = () => (kind: string) =>
  getTypedSpecifier<{ readonly [isKindOf]: "ai-skill" }>()(kind);

export type AiProvider = {
  readonly kind: AiProviderKind;
  readonly priority: number;
  /** Whether users are to see it among others: true unless given. */
  readonly isVisible?: MaybeReactive<boolean>;
};

/** One model that a conversation can use. */
export type AiProfile = {
  readonly id: string;
  readonly name: string;
  /** The configured connection that it is reached by. */
  readonly aiProviderInstanceId: string;
  /** The name that the provider gives the model. */
  readonly aiModelId: string;
  readonly aiProviderKind: AiProviderKind;
};

export type AiModelConfiguration = {
  readonly maxContextWindowTokens: number;
  readonly maxOutputTokens: number;
  /** The model's own unless given. Some refuse any. */
  readonly temperature?: number;
};

/** The options by which a provider's models keep what they have read for the next request. */
export type PromptCachingStrategy = { readonly cacheControl: SharedV3ProviderOptions };

export type JsonSchema = {
  readonly type?: string | readonly string[];
  readonly [keyword: string]: unknown;
};

/** An action that a model may take by itself, or with the user's approval. */
export type AiSkill<Parameters extends object = never> = {
  readonly kind: AiSkillKind;
  /** All that the model knows of it. */
  readonly description: string;
  readonly parameters: JsonSchema;
  readonly requiresConfirmation?: boolean;
  /** Given only parameters that match their schema. What it throws is told to the model. */
  readonly invoke: (parameters: Parameters, call: AiSkillCall) => Promise<unknown>;
};

export type AiSkillCall = {
  /** Aborts when the user stops the answer. */
  readonly signal: AbortSignal;
};

/** One part of what a model is told before the conversation. */
export type AiDirective = {
  /** Ascending. What has none comes last. */
  readonly orderNumber?: number;
  readonly getContent: () => string;
};

export type TokenUsage = {
  readonly inputTokens: number;
  readonly outputTokens: number;
  readonly totalTokens: number;
  readonly cacheReadTokens?: number | undefined;
  readonly cacheWriteTokens?: number | undefined;
};

export const aiProviderInjectionToken = getInjectionToken<AiProvider>({
  id: "ai-provider-injection-token",
});

export const aiProviderKindInjectionToken = getInjectionToken<AiProviderKind>({
  id: "ai-provider-kind",
});

/** The profiles of one kind of provider. */
export const aiProfileProviderInjectionToken = getInjectionToken<
  IComputedValue<readonly AiProfile[]>
>({ id: "ai-profile-provider" });

/** The profiles of all providers, by their priority. */
export const aiProfilesInjectionToken = getInjectionToken<IComputedValue<readonly AiProfile[]>>({
  id: "ai-profiles",
});

/** A profile by its id. */
export const aiProfileInjectionToken = getInjectionToken<
  IComputedValue<AiProfile | undefined>,
  string
>({ id: "ai-profile" });

/** Whether the profiles of an instance can be used, by the kind of provider. */
export const aiProfileValidatorInjectionToken = getInjectionToken<IComputedValue<boolean>, string>({
  id: "ai-profile-validator",
});

/** Makes the client that gives a profile's model, by the kind of provider. */
export const aiModelInjectionToken = getInjectionToken<
  (options: {
    readonly profileId: string;
    readonly fetch?: typeof fetch;
  }) => MaybePromise<Pick<ProviderV3, "languageModel">>
>({ id: "ai-model" });

/** The configuration of the model of a profile, by the kind of provider. */
export const aiModelConfigurationInjectionToken = getInjectionToken<
  MaybePromise<AiModelConfiguration>,
  string
>({ id: "ai-model-configuration" });

/** How prompts are cached, by the kind of provider. */
export const promptCachingStrategyInjectionToken = getInjectionToken<PromptCachingStrategy>({
  id: "prompt-caching-strategy",
});

/** The skills that models may call, by the kind of chat, and then by the id of a mode. */
export const aiSkillInjectionToken = getInjectionToken<AiSkill>({ id: "ai-skill" });

/**
 * The directives that models read for an instance of a provider: by the kind of chat, that of the provider and, where
 * it belongs to one, a mode.
 */
export const aiDirectiveInjectionToken = getInjectionToken<MaybePromise<AiDirective>, string>({
  id: "ai-directive",
});

/** The directives that models read only where a skill is offered, by the kind of skill. */
export const aiSkillDirectiveInjectionToken = aiDirectiveInjectionToken.for("skill");

/** One call of a skill. Its id is unique among the calls of all conversations. */
type SkillInvocation = { readonly id: string; readonly parameters: unknown };

export type SkillInvocationEvent = {
  readonly skill: AiSkill;
  readonly invocation: SkillInvocation;
  readonly confirmation:
    | { readonly isRequired: true; readonly confirm: () => void; readonly cancel: () => void }
    | { readonly isRequired: false };
};

export type SkillSuccessEvent = {
  readonly skill: AiSkill;
  readonly invocation: SkillInvocation;
};

export type SkillFailureEvent = {
  readonly skill: AiSkill;
  readonly invocation: {
    readonly id: string;
    readonly parameters?: unknown;
    readonly errorMessage?: string;
    readonly usage?: { readonly outputTokens: number };
  };
};

export type AgentCallbacks = {
  readonly onFragment: (text: string) => void;
  readonly onSkillInvocation: (event: SkillInvocationEvent) => void;
  readonly onSkillSuccess: (event: SkillSuccessEvent) => void;
  readonly onSkillFailure: (event: SkillFailureEvent) => void;
  /** The conversation has outgrown the model's window: it reads no message before the one of this id. */
  readonly onMessagesLeftOut?: (firstReadMessageId: string) => void;
};

export type AgentCall = (input: {
  /** The oldest first. The last one is the user's message to be answered. */
  readonly messages: readonly ChatMessage[];
  readonly abortSignal: AbortSignal;
  readonly aiProfileId: string;
  readonly skills: readonly AiSkill[];
  /** In the order in which the model reads them. */
  readonly directives: readonly AiDirective[];
}) => Promise<AgentAnswer>;

export type AgentAnswer = {
  readonly message: string;
  readonly usage: TokenUsage;
  /** Tells the user why an answer that is not complete ends where it does. */
  readonly cutOffReason?: string | undefined;
};

/** Lets a model answer a conversation, by all the steps that it takes. */
export const callAgentForInjectionToken = getInjectionToken<
  (callbacks: AgentCallbacks) => AgentCall
>({ id: "call-agent" });

/** The path of what is wrong, and what is wrong with it. The path is empty for the value itself. */
export type JsonSchemaViolation = readonly [path: string, message: string];

export const validateJsonSchemaInjectionToken = getInjectionToken<
  (value: unknown, schema: JsonSchema) => Result<unknown, readonly JsonSchemaViolation[]>
>({ id: "validate-json-schema" });

/** Makes the text that the model reads of a context, by its kind. */
export const contextPayloadMapperInjectionToken = getInjectionToken<
  (payload: never) => MaybePromise<string>
>({ id: "context-payload-mapper" });

/** Rejects when the model of a profile can't be reached. */
export const pingAiModelInjectionToken = getInjectionToken<(profileId: string) => Promise<void>>({
  id: "ping-ai-model",
});

/** Gives what requests to a provider's instance are made with. */
export const aiFetchForInjectionToken = getInjectionToken<
  (aiProviderInstanceId: string) => typeof fetch
>({ id: "ai-fetch-for" });

export const aiOpenTelemetryEnabledInjectionToken = getServiceInjectionToken<
  IComputedValue<boolean>
>("ai-open-telemetry-enabled");

/** One instance for each configured connection to a provider: how directives come about. */
export const aiProviderInstanceLifecycle = getKeyedSingletonLifecycle<string>();
