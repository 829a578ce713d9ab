/*
 * Carries the single connection of older settings over to the list of instances. Each migration
 * reads the old values, checks that they amount to a connection, and then writes them through the
 * injectables of the provider itself, so the new storage keys are defined in one place. The old
 * values are read and left where they are.
 */
import type { IObservableArray, IObservableValue } from "mobx";
import { observable, runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Injectable } from "#core/container/alias.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getPersistedInjectionToken, type Persisted } from "#storage/persisted-state/contracts.ts";
import { aiProviderInstanceMigrationInjectionToken } from "./contracts.ts";
import { azureProvider, openAiCompatibleProvider } from "./kinds.ts";

// Older versions had one connection of a kind, which becomes the first instance.

type Provider = {
  /**
   * Just the parts of a declared provider that a migration writes to. Field names are plain
   * strings here, so the compiler doesn't check the legacy keys against them.
   */
  readonly list: Injectable<() => Persisted<IObservableArray<string>>>;
  readonly names: Injectable<(instanceId: string) => Persisted<IObservableValue<string>>>;
  readonly fields: Readonly<
    Record<
      string,
      {
        readonly state: Injectable<
          (instanceId: string) => Promise<IObservableValue<string | undefined>>
        >;
      }
    >
  >;
};

/**
 * Makes a migration that can run at each start, as it does nothing for a provider that has
 * instances already.
 */
const getMigration = ({
  id,
  orderNumber,
  name,
  provider,
  storageKeyPrefix,
  legacyKeys,
  needed,
}: {
  readonly id: string;
  readonly orderNumber: number;
  readonly name: string;
  readonly provider: Provider;
  readonly storageKeyPrefix: string;
  /** By the names of the fields that take their values. */
  readonly legacyKeys: Readonly<Record<string, string>>;
  /** Without these there was no connection. */
  readonly needed: readonly string[];
}) =>
  getInjectable({
    id,
    injectionToken: aiProviderInstanceMigrationInjectionToken,
    instantiate: (di) => ({
      orderNumber,
      migrate: async () => {
        const getPersisted = di.inject(getPersistedInjectionToken);
        const instances = await di.inject(provider.list).promise();

        // The list must be loaded before it is judged. One that is still loading would look empty,
        // and the user would get a second instance.
        if (instances.length > 0) {
          return;
        }

        const values = new Map(
          await Promise.all(
            Object.entries(legacyKeys).map(async ([field, key]) => {
              // The type is unknown because older values need not be texts. `String` turns a
              // number such as 0.7 into "0.7", which the fields expect, and a missing value
              // becomes an empty text.
              const legacy = getPersisted(
                [storageKeyPrefix, key],
                observable.box<unknown>(undefined, { deep: false }),
              );

              return [field, String((await legacy.promise()).get() ?? "")] as const;
            }),
          ),
        );

        // An empty text counts as missing, so one needed field without a value is enough to skip
        // the migration.
        if (!needed.every((field) => values.get(field))) {
          return;
        }

        const instanceId = di.inject(getRandomIdInjectionToken)();
        const instanceName = await di.inject(provider.names, instanceId).promise();
        // All states are loaded up front, as the action below has to run without an await.
        const fields = await Promise.all(
          Object.entries(provider.fields).map(
            async ([field, { state }]) => [field, await di.inject(state, instanceId)] as const,
          ),
        );

        runInAction(() => {
          instanceName.set(name);

          // Goes by the fields of the provider and not by the legacy keys: a field without an old
          // value is set to an empty text, and a legacy key that names no field is ignored.
          for (const [field, state] of fields) {
            state.set(values.get(field) ?? "");
          }

          // In the same action as the values, so observers never meet a listed instance that is
          // still empty.
          instances.push(instanceId);
        });
      },
    }),
  });

export const migrateOpenAiCompatibleInjectable = getMigration({
  id: "migrate-legacy-openai-compatible-provider",
  orderNumber: 10,
  name: "OpenAI Compatible",
  provider: openAiCompatibleProvider,
  storageKeyPrefix: "ai-provider-compatible",
  legacyKeys: {
    baseUrl: "custom-base-url",
    apiKey: "custom-api-key",
    modelIds: "custom-model-ids",
    temperature: "custom-temperature",
    contextWindowSize: "custom-context-window-size",
    maxOutputTokens: "custom-max-output-tokens",
    systemPrompt: "custom-system-prompt",
  },
  needed: ["baseUrl", "apiKey"],
});

/**
 * The key alone is enough here, so a connection without a resource name is carried over too, with
 * that field left empty for the user to fill in.
 */
export const migrateAzureInjectable = getMigration({
  id: "migrate-legacy-azure-provider",
  orderNumber: 20,
  name: "Azure",
  provider: azureProvider,
  storageKeyPrefix: "ai-provider-for-azure",
  legacyKeys: {
    apiKey: "custom-api-key",
    resourceName: "custom-resource-name",
    modelIds: "custom-model-ids",
    apiVersion: "custom-api-version",
    contextWindowSize: "custom-context-window-size",
    maxOutputTokens: "custom-max-output-tokens",
    systemPrompt: "custom-system-prompt",
  },
  needed: ["apiKey"],
});
