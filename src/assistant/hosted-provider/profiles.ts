/*
 * Holds the fixed table of hosted models and derives from it the profiles that the user can
 * choose. The table is the one source: a new entry gets its profile without further code.
 */
import {
  type AiModelConfiguration,
  type AiProfile,
  getAiProviderKind,
} from "#core/ai-engine/contracts.ts";

/** Models that the makers of the application run for who is signed in. */
export const ostrelGptSpecifier = getAiProviderKind()("ostrel-gpt");

type StaticProfile = AiModelConfiguration & { readonly modelName: string };

export const staticProfiles: ReadonlyMap<string, StaticProfile> = new Map([
  [
    "static-ostrel-gpt-4.1",
    {
      modelName: "gpt-4.1",
      maxContextWindowTokens: 1_000_000,
      maxOutputTokens: 32_768,
      temperature: 0.00001,
    },
  ],
  [
    "static-ostrel-gpt-4o-mini",
    {
      modelName: "gpt-4o-mini",
      maxContextWindowTokens: 128_000,
      maxOutputTokens: 16_324,
      temperature: 0.00001,
    },
  ],
]);

/**
 * The key becomes the profile id, and the model name serves as both label and model id, as in
 * static-ostrel-gpt-4.1 with gpt-4.1.
 */
export const hostedProfiles: readonly AiProfile[] = Array.from(
  staticProfiles,
  ([id, { modelName }]) => ({
    id,
    name: modelName,
    aiProviderInstanceId: ostrelGptSpecifier,
    aiModelId: modelName,
    aiProviderKind: ostrelGptSpecifier,
  }),
);
