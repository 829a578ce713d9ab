import { observable, runInAction, when } from "mobx";
import { describe, expect, it } from "vitest";
import {
  aiModelConfigurationInjectionToken,
  aiProfilesInjectionToken,
  aiProfileValidatorInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { provide } from "#core/container/injectable.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import {
  AiProviderInstanceFieldInput,
  aggregateAiProviderInstanceFieldValidities,
  aiProviderInstanceMigrationInjectionToken,
  getAiProviderInstanceFieldBunch,
} from "./contracts.ts";
import { openAiCompatibleKind } from "./kinds.ts";
import { aiProviderForOpenAiCompatibleFeature } from "./page/feature.ts";

const legacySettings = {
  "custom-base-url": "http://localhost:1234/v1",
  "custom-api-key": "key",
  "custom-model-ids": "one, two",
  "custom-temperature": 0.7,
};

it("goes on with the connection of an older version, once", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({
    feature: aiProviderForOpenAiCompatibleFeature,
  });
  await startApplication();

  for (const [key, value] of Object.entries(legacySettings)) {
    const setting = await di
      .inject(getPersistedInjectionToken)(
        ["ai-provider-compatible", key],
        observable.box<unknown>(undefined, { deep: false }),
      )
      .promise();
    runInAction(() => setting.set(value));
  }

  const migrate = async () => {
    for (const migration of di.injectMany(aiProviderInstanceMigrationInjectionToken)) {
      await migration.migrate(new AbortController().signal);
    }
  };
  const profiles = di.inject(aiProfilesInjectionToken);

  await migrate();
  await migrate();
  await when(() => profiles.get().length > 0);
  expect(profiles.get().map(({ name }) => name)).toEqual(["one", "two"]);

  const [profile] = profiles.get();
  const isValid = di.inject(
    aiProfileValidatorInjectionToken.for(openAiCompatibleKind),
    profile?.aiProviderInstanceId ?? "",
  );
  await when(() => isValid.get());
  expect(
    await di.inject(
      aiModelConfigurationInjectionToken.for(openAiCompatibleKind),
      profile?.id ?? "",
    ),
  ).toEqual({ maxContextWindowTokens: 128_000, maxOutputTokens: 16_384, temperature: 0.7 });
});

describe("a field", () => {
  const getField = (variable?: string) => {
    const di = createContainer("window");
    const field = getAiProviderInstanceFieldBunch<string>(
      {
        id: "size",
        label: "Size",
        type: "string",
        required: true,
        envVar: "SIZE",
        validators: [
          { validate: (text) => /^\d+$/.test(text), message: (text) => `"${text}" is no number` },
        ],
      },
      AiProviderInstanceFieldInput,
      { storageKeyPrefix: "some-kind", storageKeySegment: "size", defaultValue: undefined },
    );
    di.register(
      field,
      provide(environmentVariableInjectionToken2, () => observable.box(variable)),
    );

    return {
      envValue: di.inject(field.envValue).get(),
      validate: di.inject(field.validity),
    };
  };

  it("says what is wrong with a value", () => {
    const { validate } = getField();

    expect(validate("").errors).toEqual(["Size is required"]);
    expect(validate("a").errors).toEqual(['"a" is no number']);
    expect(validate("1").isValid).toBe(true);
    expect(
      aggregateAiProviderInstanceFieldValidities({ one: validate(""), two: validate("a") }),
    ).toMatchObject({ isValid: false, missingRequiredFields: ["one"] });
  });

  it("has the value of its environment variable, unless that is wrong too", () => {
    const configured = getField("12");
    expect(configured.envValue).toBe("12");
    expect(configured.validate("")).toEqual({ isValid: true, errors: [], isEnvConfigured: true });

    const ignored = getField("a");
    expect(ignored.envValue).toBeUndefined();
    expect(ignored.validate("").isValid).toBe(false);
  });
});
