/*
 * Registers the provider of hosted models: its profiles, model client and sign-in check, the texts
 * that the chat and the settings show for it, and its custom instructions. The dependencies name
 * the features that it builds on.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { aiChatFeature } from "#assistant/chat/page/feature.ts";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import * as customInstructions from "./custom-instructions.tsx";
import * as provider from "./provider.ts";
import * as texts from "./texts.tsx";

/** Lets who is signed in ask the models that the makers of the application run. */
export const aiProviderForOstrelGptFeature = getFeature({
  id: "ai-provider-for-ostrel-gpt",
  // Whole modules are handed over here, so a further module of this folder takes part only once it
  // is in this list.
  register: (di) => registerInjectablesFromModules(di, [customInstructions, provider, texts]),
  dependencies: [
    aiChatFeature,
    aiEngineFeature,
    linkFeature,
    ostrelIdFeature,
    ostrelPlatformConfigFeature,
    persistedStateFeature,
  ],
});
