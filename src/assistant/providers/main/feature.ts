import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { secretStorageKeyInjectionToken } from "#storage/secrets/contracts.ts";

/** The keys to AI services are kept beside what else is known of their providers, also those of older versions. */
const secretKeys = [
  "ai-provider-for-openai",
  "ai-provider-for-anthropic",
  "ai-provider-for-azure",
  "ai-provider-compatible",
].map((storageKey) =>
  getInjectable({
    id: `${storageKey}-is-secret`,
    injectionToken: secretStorageKeyInjectionToken,
    instantiate: () => [storageKey],
  }),
);

export const aiProviderInstancesFeatureForMain = getFeature({
  id: "ai-provider-instances-for-main",
  register: (di) => di.register(...secretKeys),
});
