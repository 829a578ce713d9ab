/*
 * Offers the hosted models to the AI engine and the chat. The gateway address in the platform
 * configuration decides whether the provider is visible and has profiles, and the access token
 * decides whether a profile is valid. A profile id leads to its limits through staticProfiles,
 * while requests go to the gateway through an OpenAI-compatible client that is loaded on demand.
 */
import { computed } from "mobx";
import {
  ostrelIdAccessTokenInjectionToken,
  ostrelPlatformConfigInjectionToken,
} from "#account/contracts.ts";
import {
  aiProfileGroupNameInjectionToken,
  aiProviderNameInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  aiModelConfigurationInjectionToken,
  aiModelInjectionToken,
  aiProfileProviderInjectionToken,
  aiProfileValidatorInjectionToken,
  aiProviderInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { hostedProfiles, ostrelGptSpecifier, staticProfiles } from "../profiles.ts";

const name = "Ostrel (research preview)";

/** A build without the makers' models offers nothing of them. */
export const aiGatewayHasAddressInjectable = make(
  "ai-gateway-has-address",
  (di) => di.inject(ostrelPlatformConfigInjectionToken).orvexAiGatewayURL !== "",
);

export const aiProviderForOstrelGptInjectable = getInjectable({
  id: "ai-provider-for-ostrel-gpt",
  injectionToken: aiProviderInjectionToken,
  instantiate: (di) => ({
    kind: ostrelGptSpecifier,
    priority: 0,
    isVisible: di.inject(aiGatewayHasAddressInjectable),
  }),
});

export const aiProfilesForOstrelGptInjectable = getInjectable({
  id: "ai-profiles-for-ostrel-gpt",
  injectionToken: aiProfileProviderInjectionToken,
  instantiate: (di) => {
    const isOffered = di.inject(aiGatewayHasAddressInjectable);

    // The address was looked at once, on instantiation, so this value has nothing observable to
    // follow. An empty address gives an empty list.
    return computed(() => (isOffered ? hostedProfiles : []));
  },
});

export const aiModelConfigurationForOstrelGptInjectable = getInjectable({
  id: "ai-model-configuration-for-ostrel-gpt",
  injectionToken: aiModelConfigurationInjectionToken.for(ostrelGptSpecifier),
  lifecycle: { id: "transient" },
  instantiate: (_di, profileId: string) => {
    // The model name is no part of the configuration and is left out: for
    // static-ostrel-gpt-4o-mini, 128000, 16324 and 0.00001 remain.
    const { modelName: _, ...configuration } = expectDefined(staticProfiles.get(profileId));

    return configuration;
  },
});

export const createOpenAiCompatibleInjectable = getInjectable({
  id: "create-ostrel-gpt",
  causesSideEffects: true,
  instantiate: () => async () => (await import("@ai-sdk/openai-compatible")).createOpenAICompatible,
});

export const aiModelForOstrelGptInjectable = getInjectable({
  id: "ai-model-for-ostrel-gpt",
  injectionToken: aiModelInjectionToken.for(ostrelGptSpecifier),
  instantiate: (di) => {
    const { orvexAiGatewayURL } = di.inject(ostrelPlatformConfigInjectionToken);
    const accessToken = di.inject(ostrelIdAccessTokenInjectionToken);
    const load = di.inject(createOpenAiCompatibleInjectable);

    // Takes profileId out so that it isn't passed on to the client. The keys written after the
    // spread win over the same keys in the options.
    return async ({ profileId: _, fetch = globalThis.fetch, ...options }) => {
      const createOpenAiCompatible = await load();

      return createOpenAiCompatible({
        ...options,
        baseURL: orvexAiGatewayURL,
        name: ostrelGptSpecifier,
        includeUsage: true,
        // The token is renewed while an answer waits for the user.
        fetch: (address, init) => {
          // The copy leaves the caller's init as it was, and set replaces an authorization header
          // that is already there.
          const headers = new Headers(init?.headers);
          headers.set("authorization", `Bearer ${accessToken.get() ?? ""}`);

          // This is the fetch of the options or the global one, not the property being defined, so
          // the call doesn't recurse.
          return fetch(address, { ...init, headers });
        },
      });
    };
  },
});

export const aiProviderNameInjectable = getInjectable({
  id: "ai-profile-group-name-for-ostrel-gpt",
  injectionToken: aiProfileGroupNameInjectionToken.for(ostrelGptSpecifier),
  instantiate: () => () => name,
});

export const aiProviderNameForOstrelGptInjectable = getInjectable({
  id: "ai-provider-name-for-ostrel-gpt",
  injectionToken: aiProviderNameInjectionToken.for(ostrelGptSpecifier),
  instantiate: () => name,
});

export const aiProfileValidatorInjectable = getInjectable({
  id: "ai-profile-validator",
  injectionToken: aiProfileValidatorInjectionToken.for(ostrelGptSpecifier),
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The string key of the lifecycle isn't used, so each key gets the same answer: valid while
  // there is a token that isn't empty.
  instantiate: (di) => {
    const accessToken = di.inject(ostrelIdAccessTokenInjectionToken);

    return computed(() => Boolean(accessToken.get()));
  },
});
