/*
 * Tests the AI providers through dependency injection: the migration of older settings, the
 * requests that reach OpenAI and Azure, and the checks on one form field. The first two start a
 * fake application with a single provider feature, while the field tests register what they need
 * in a bare container. No request goes over the network, because a mocked fetch records it and
 * answers with an error.
 */
import { observable, runInAction, when } from "mobx";
import { describe, expect, it, vi } from "vitest";
import {
  aiModelConfigurationInjectionToken,
  aiModelInjectionToken,
  aiProfilesInjectionToken,
  aiProfileValidatorInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import {
  AiProviderInstanceFieldInput,
  addAiProviderInstanceForKindInjectionToken,
  aggregateAiProviderInstanceFieldValidities,
  aiProviderInstanceMigrationInjectionToken,
  getAiProviderInstanceFieldBunch,
} from "./contracts.ts";
import { azureProvider, openAiCompatibleKind, openAiProvider } from "./kinds.ts";
import {
  aiProviderForAzureFeature,
  aiProviderForOpenAiCompatibleFeature,
  aiProviderForOpenAiFeature,
} from "./page/feature.ts";

/**
 * What an older version would have stored, by key. The two comma-separated model ids are expected
 * to become two profiles, and the temperature to turn up in their configuration.
 */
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

  // A persisted setting is available only after its promise has resolved, so each is awaited
  // before it is written. All must be in place before the migration runs.
  for (const [key, value] of Object.entries(legacySettings)) {
    const setting = await di
      .inject(getPersistedInjectionToken)(
        ["ai-provider-compatible", key],
        observable.box<unknown>(undefined, { deep: false }),
      )
      .promise();
    runInAction(() => setting.set(value));
  }

  // Runs each registered migration to its end before the next. The signal is never aborted.
  const migrate = async () => {
    for (const migration of di.injectMany(aiProviderInstanceMigrationInjectionToken)) {
      await migration.migrate(new AbortController().signal);
    }
  };
  const profiles = di.inject(aiProfilesInjectionToken);

  // The second run must find nothing left to do. If it migrated again, the names below would be
  // more than "one" and "two".
  await migrate();
  await migrate();
  // The profiles may appear some time after the migration has resolved, so the test waits for the
  // first of them instead of reading at once.
  await when(() => profiles.get().length > 0);
  expect(profiles.get().map(({ name }) => name)).toEqual(["one", "two"]);

  // The expectation above has shown that there is a first profile, so the fallbacks below are
  // there for the types alone.
  const [profile] = profiles.get();
  const isValid = di.inject(
    aiProfileValidatorInjectionToken.for(openAiCompatibleKind),
    profile?.aiProviderInstanceId ?? "",
  );
  // The configuration is asked for only once the migrated instance counts as valid.
  await when(() => isValid.get());
  // Of these three values only the temperature is among the older settings. The two token limits
  // are not, so they come from the provider's defaults.
  expect(
    await di.inject(
      aiModelConfigurationInjectionToken.for(openAiCompatibleKind),
      profile?.id ?? "",
    ),
  ).toEqual({ maxContextWindowTokens: 128_000, maxOutputTokens: 16_384, temperature: 0.7 });
});

describe("a request", () => {
  /** The first request of an instance that the user has set up so. */
  const getRequest = async (
    provider: typeof openAiProvider | typeof azureProvider,
    feature: Feature,
    kind: string,
    values: Readonly<Record<string, string>>,
  ) => {
    const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
    await startApplication();

    // Fills in the form as a user would, which has to come before adding: the add function gets
    // only a name and takes the rest from this state. A field without a value in the test is set
    // to undefined.
    for (const [name, field] of Object.entries(provider.fields)) {
      runInAction(() => di.inject(field.formValue).set(values[name]));
    }

    // A profile is addressed by the id of its instance and the model's id, with a slash between
    // them.
    const instanceId = await di.inject(addAiProviderInstanceForKindInjectionToken.for(kind))("");
    const profileId = `${instanceId}/gpt`;
    // The status of 400 makes the call fail after the request was recorded, so no stream of an
    // answer has to be imitated.
    const fetch = vi.fn(async () => new Response("", { status: 400 }));
    const { languageModel } = await di.inject(aiModelInjectionToken.for(kind))({
      profileId,
      fetch,
    });
    // The size of the context window is not a setting of a model call, so it is taken out. The
    // rest is passed on, which lets the tests see whether a temperature would be sent.
    const { maxContextWindowTokens: _, ...settings } = await di.inject(
      aiModelConfigurationInjectionToken.for(kind),
      profileId,
    );
    const prompt = [{ role: "user", content: [{ type: "text", text: "Why?" }] }] as const;
    const tools = [{ type: "function", name: "look", inputSchema: {} }] as const;
    // Waiting for the rejection also makes sure that fetch has been called before its calls are
    // read. The cast allows options that are less than the full type.
    await expect(
      languageModel("gpt").doStream({ ...settings, prompt, tools } as never),
    ).rejects.toThrow();
    // The mock is declared without parameters, so its calls are typed as empty and need the cast
    // to give the address and the body.
    const [[address, { body }]] = fetch.mock.calls as unknown as [[string, { body: string }]];

    return { address: String(address), body: JSON.parse(body) };
  };

  it("has OpenAI keep nothing, and take skills as they are described", async () => {
    const { address, body } = await getRequest(
      openAiProvider,
      aiProviderForOpenAiFeature,
      "openai",
      { apiKey: "key" },
    );

    expect(address).toBe("https://api.openai.com/v1/responses");
    // The tool was passed without "strict" and the prompt without "store", so both values were
    // added on the way to fetch.
    expect(body).toMatchObject({ store: false, tools: [{ name: "look", strict: false }] });
    expect(body).not.toHaveProperty("temperature");
  });

  // Each row is a version and the path it should lead to. Without a version the address says v1,
  // "preview" keeps the same path, and a dated version leads to the chat completions of a
  // deployment named after the model.
  it.each([
    [undefined, "/openai/v1/responses?api-version=v1"],
    ["preview", "/openai/v1/responses?api-version=preview"],
    ["2024-10-21", "/openai/deployments/gpt/chat/completions?api-version=2024-10-21"],
  ])("reaches Azure's version %s at %s", async (apiVersion, path) => {
    const { address, body } = await getRequest(azureProvider, aiProviderForAzureFeature, "azure", {
      apiKey: "key",
      resourceName: "ours",
      ...(apiVersion && { apiVersion }),
    });

    // The resource name "ours" becomes the first part of the host.
    expect(address).toBe(`https://ours.openai.azure.com${path}`);
    expect(body).not.toHaveProperty("temperature");
    // The older addresses keep nothing, and don't know the word.
    expect(body.store).toBe(path.includes("chat") ? undefined : false);
  });
});

describe("a field", () => {
  // Makes a required field that takes digits only, in a container of its own, so one test's
  // variable can't affect another field. The argument is what the environment variable holds, and
  // undefined stands for one that isn't set.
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

    // An empty text fails the digits check as well, yet only the missing value is reported: the
    // validators have no say until there is a value.
    expect(validate("").errors).toEqual(["Size is required"]);
    expect(validate("a").errors).toEqual(['"a" is no number']);
    expect(validate("1").isValid).toBe(true);
    // Both fields are invalid, but only "one" counts as missing, since "two" has a value, if a
    // wrong one.
    expect(
      aggregateAiProviderInstanceFieldValidities({ one: validate(""), two: validate("a") }),
    ).toMatchObject({ isValid: false, missingRequiredFields: ["one"] });
  });

  it("has the value of its environment variable, unless that is wrong too", () => {
    const configured = getField("12");
    // "12" passes the field's validator, so it is taken from the environment, and an empty input
    // is valid although the field is required.
    expect(configured.envValue).toBe("12");
    expect(configured.validate("")).toEqual({ isValid: true, errors: [], isEnvConfigured: true });

    // "a" fails the same validator, so the variable counts as not set, and the empty input is a
    // missing value again.
    const ignored = getField("a");
    expect(ignored.envValue).toBeUndefined();
    expect(ignored.validate("").isValid).toBe(false);
  });
});
