import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { ostrelPlatformConfigInjectionToken } from "#account/contracts.ts";
import { ostrelIdFeature } from "#account/tokens/feature.ts";
import { aiChatFeature } from "#assistant/chat/page/feature.ts";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import {
  featureFlagInjectionToken,
  getFeature,
  registerInjectablesFromModules,
} from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import * as customInstructions from "./custom-instructions.tsx";
import * as provider from "./provider.ts";
import * as texts from "./texts.tsx";

/** Lets who is signed in ask the models that the makers of the application run. */
export const aiProviderForOstrelGptFeature = getFeature({
  id: "ai-provider-for-ostrel-gpt",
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

/** Without an address of the makers' models nothing of them is offered. */
export const hostedProviderFlagFeature = getFeature({
  id: "ai-provider-for-ostrel-gpt-flag",
  register: (di) =>
    di.register(
      getInjectable({
        id: "ai-gateway-has-address",
        injectionToken: featureFlagInjectionToken.for(aiProviderForOstrelGptFeature.id),
        instantiate: (flagDi) => {
          const { orvexAiGatewayURL } = flagDi.inject(ostrelPlatformConfigInjectionToken);

          return { get: () => orvexAiGatewayURL !== "" };
        },
      }),
    ),
  dependencies: [ostrelPlatformConfigFeature],
});
