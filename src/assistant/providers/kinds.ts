/*
 * Declares the four kinds of providers, each with its fields, default sizes and a function that
 * makes an AI SDK provider from the stored values. The functions import their adapter when called,
 * so a kind costs little until it is used. Storage prefixes and field names decide where users'
 * settings are kept, and the migrations of older settings write to the same fields, so neither can
 * be renamed freely.
 */
import {
  getAiProviderKind,
  promptCachingStrategyInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { declareAiProviderKind } from "./declare-kind.tsx";
import {
  apiKeyField,
  getAddressField,
  getContextWindowField,
  getMaxOutputField,
  modelIdsField,
  systemPromptField,
  temperatureField,
} from "./field-kinds.ts";
import { withPrivateRequests } from "./private-requests.ts";

// The adapters are loaded with the first request that needs them.

const openAiKind = getAiProviderKind()("openai");
export const anthropicKind = getAiProviderKind()("anthropic");
const azureKind = getAiProviderKind()("azure");
export const openAiCompatibleKind = getAiProviderKind()("openai-compatible");

/**
 * Used twice for a kind, as `defaults` and as the placeholders of its form, so that the form shows
 * what really applies to an empty field.
 */
const sizesOfOpenAi = { contextWindowSize: 128_000, maxOutputTokens: 16_384 };
const sizesOfAnthropic = { contextWindowSize: 200_000, maxOutputTokens: 8192 };

/**
 * The keys must be the names of the common fields, since the model configuration looks the sizes
 * up by them.
 */
const getSizeFields = (sizes: typeof sizesOfOpenAi) => ({
  contextWindowSize: getContextWindowField(sizes.contextWindowSize),
  maxOutputTokens: getMaxOutputField(sizes.maxOutputTokens),
});

/**
 * Has no temperature field, so requests get no temperature from the user's settings.
 */
export const openAiProvider = declareAiProviderKind({
  kind: openAiKind,
  name: "OpenAI",
  priority: 40,
  storageKeyPrefix: "ai-provider-for-openai",
  fields: {
    apiKey: { ...apiKeyField, envVar: "OPENAI_API_KEY" },
    modelIds: { ...modelIdsField, placeholder: "gpt-4.1, gpt-4.1-mini" },
    ...getSizeFields(sizesOfOpenAi),
    systemPrompt: systemPromptField,
  },
  defaults: sizesOfOpenAi,
  // The adapter gets a text even when the key is missing. Left undefined, it would make the
  // adapter look for a key in the environment by itself.
  createProvider: async ({ apiKey = "" }, settings) => {
    const { createOpenAI } = await import("@ai-sdk/openai");

    return withPrivateRequests(createOpenAI({ ...settings, apiKey }));
  },
});

export const anthropicProvider = declareAiProviderKind({
  kind: anthropicKind,
  name: "Anthropic",
  priority: 30,
  storageKeyPrefix: "ai-provider-for-anthropic",
  fields: {
    apiKey: { ...apiKeyField, envVar: "ANTHROPIC_API_KEY" },
    modelIds: { ...modelIdsField, placeholder: "claude-sonnet-4-5" },
    ...getSizeFields(sizesOfAnthropic),
    systemPrompt: systemPromptField,
  },
  defaults: sizesOfAnthropic,
  createProvider: async ({ apiKey = "" }, settings) => {
    const { createAnthropic } = await import("@ai-sdk/anthropic");

    return createAnthropic({ ...settings, apiKey });
  },
});

/**
 * In the form in which the AI SDK passes options to a single provider: the outer key names the
 * provider, and "ephemeral" is the type of cache entry that Anthropic's API knows.
 */
export const promptCachingOfAnthropicInjectable = getInjectable({
  id: "prompt-caching-of-anthropic",
  injectionToken: promptCachingStrategyInjectionToken.for(anthropicKind),
  instantiate: () => ({ cacheControl: { anthropic: { cacheControl: { type: "ephemeral" } } } }),
});

/**
 * Azure addresses models by the names of the user's deployments, so `modelIds` keeps its name and
 * storage key here but gets another label.
 */
export const azureProvider = declareAiProviderKind({
  kind: azureKind,
  name: "Azure OpenAI",
  priority: 20,
  storageKeyPrefix: "ai-provider-for-azure",
  fields: {
    apiKey: { ...apiKeyField, envVar: "AZURE_API_KEY" },
    resourceName: {
      label: "Resource name",
      type: "string",
      required: true,
      envVar: "AZURE_RESOURCE_NAME",
      hint: "The first part of the address of your Azure OpenAI resource",
    },
    modelIds: { ...modelIdsField, label: "Deployments", hint: "With commas between them" },
    apiVersion: { label: "API version", type: "string", placeholder: "v1" },
    ...getSizeFields(sizesOfOpenAi),
    systemPrompt: systemPromptField,
  },
  defaults: sizesOfOpenAi,
  createProvider: async ({ apiKey = "", resourceName = "", apiVersion }, settings) => {
    const { createAzure } = await import("@ai-sdk/azure");

    // An empty version is left out altogether, so that the default of the adapter applies instead
    // of an empty text.
    const options = { ...settings, apiKey, resourceName, ...(apiVersion && { apiVersion }) };

    // Versions with a date belong to the older addresses, which know only chat completions.
    return /^\d{4}-/.test(apiVersion ?? "")
      ? { languageModel: createAzure({ ...options, useDeploymentBasedUrls: true }).chat }
      : withPrivateRequests(createAzure(options));
  },
});

/**
 * The one kind whose form offers a temperature, and the one whose key is optional.
 */
export const openAiCompatibleProvider = declareAiProviderKind({
  kind: openAiCompatibleKind,
  name: "OpenAI Compatible",
  priority: 10,
  storageKeyPrefix: "ai-provider-compatible",
  fields: {
    baseUrl: getAddressField("Base URL", "http://localhost:11434/v1"),
    apiKey: { ...apiKeyField, required: false, hint: "Leave it empty for a server without keys" },
    modelIds: modelIdsField,
    temperature: temperatureField,
    ...getSizeFields(sizesOfOpenAi),
    systemPrompt: systemPromptField,
  },
  defaults: sizesOfOpenAi,
  createProvider: async ({ apiKey, baseUrl = "" }, settings) => {
    const { createOpenAICompatible } = await import("@ai-sdk/openai-compatible");

    // An empty key is left out, so that no authorization header is sent to servers that want none.
    // `includeUsage` asks for token counts in streamed answers, which such servers otherwise tend
    // to leave out.
    return createOpenAICompatible({
      ...settings,
      name: openAiCompatibleKind,
      baseURL: baseUrl,
      includeUsage: true,
      ...(apiKey && { apiKey }),
    });
  },
});
