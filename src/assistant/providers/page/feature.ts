/*
 * Puts the provider settings together as features: a shared one with the user interface and the
 * migration runner, and one for each kind of provider. The features of the kinds depend on the
 * shared one, so an application picks the kinds it wants and gets the rest with them.
 */
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import type { Registrable } from "#core/container/bunch.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { getMigrationRunnable } from "#storage/persisted-state/migrations/contracts.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { aiProviderInstanceMigrationInjectionToken } from "../contracts.ts";
import * as kinds from "../kinds.ts";
import * as legacySettings from "../legacy-settings.ts";
import * as fieldInput from "./field-input.tsx";
import * as instanceModal from "./instance-modal.tsx";
import * as ping from "./ping.tsx";
import * as preferences from "./preferences.tsx";

/**
 * Bound to the token and not to certain migrations, so a provider feature adds its own by
 * registering an injectable for that token.
 */
export const migrateAiProviderInstancesOnApplicationStartInjectable = getMigrationRunnable(
  aiProviderInstanceMigrationInjectionToken,
);

/** Lets users set up connections to providers of models. */
export const aiProviderInstancesFeature = getFeature({
  id: "ai-provider-instances",
  // Takes whole modules, so an injectable newly exported from one of these four needs no further
  // line here. Those of the kinds are left to their own features.
  register: (di) => {
    registerInjectablesFromModules(di, [fieldInput, instanceModal, ping, preferences]);
    di.register(migrateAiProviderInstancesOnApplicationStartInjectable);
  },
  dependencies: [
    aiEngineFeature,
    buttonFeature,
    environmentVariablesFeature,
    migrationsFeature,
    modalStackFeature,
    persistedStateFeature,
    tellingTelemetryFeature,
    utilityFeature,
  ],
});

/**
 * The dependency is needed because the forms of the kinds render their fields through a token
 * whose component the shared feature registers.
 */
const getProviderFeature = (id: string, injectables: readonly Registrable[]) =>
  getFeature({
    id,
    register: (di) => di.register(...injectables),
    dependencies: [aiProviderInstancesFeature],
  });

export const aiProviderForOpenAiFeature = getProviderFeature("ai-provider-for-openai", [
  kinds.openAiProvider,
]);

/**
 * The caching strategy comes along with its provider, as it is registered for this kind alone.
 */
export const aiProviderForAnthropicFeature = getProviderFeature("ai-provider-for-anthropic", [
  kinds.anthropicProvider,
  kinds.promptCachingOfAnthropicInjectable,
]);

/**
 * A migration belongs beside its provider, since it injects the list, names and fields of that
 * provider to write to them.
 */
export const aiProviderForAzureFeature = getProviderFeature("ai-provider-for-azure", [
  kinds.azureProvider,
  legacySettings.migrateAzureInjectable,
]);

export const aiProviderForOpenAiCompatibleFeature = getProviderFeature(
  "ai-provider-for-openai-compatible",
  [kinds.openAiCompatibleProvider, legacySettings.migrateOpenAiCompatibleInjectable],
);
