/*
 * Turns a description of a provider kind into a bunch of injectables that store, edit, check and
 * use the instances of that kind. An instance is an id in a persisted list, with a persisted name
 * and field values under the same storage prefix. Edits go through form values that the kind's
 * instances share: `loadForm` fills them, `form` shows them, `ping` tries them out unsaved, and
 * `add` or `update` copies them to the instance. Chats take the other way: `profiles` makes ids of
 * instance and model, from which `configuration` and `model` find the instance and load its stored
 * values.
 */
import { mapValues } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import {
  aiProfileGroupNameInjectionToken,
  aiProviderNameInjectionToken,
  universalAiChatKind,
} from "#core/ai-chat/contracts.ts";
import {
  type AiProviderKind,
  aiDirectiveInjectionToken,
  aiFetchForInjectionToken,
  aiModelConfigurationInjectionToken,
  aiModelInjectionToken,
  aiProfileProviderInjectionToken,
  aiProfileValidatorInjectionToken,
  aiProviderInjectionToken,
  aiProviderInstanceLifecycle,
  aiProviderKindInjectionToken,
} from "#core/ai-engine/contracts.ts";
import { getCauseOfAiError } from "#core/ai-engine/errors/contracts.ts";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { FactoryFor } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import {
  type AiProviderInstanceField,
  AiProviderInstanceFieldInput,
  addAiProviderInstanceForKindInjectionToken,
  aggregateAiProviderInstanceFieldValidities,
  aiProviderInstanceFormInjectionToken,
  aiProviderInstanceFormValidityInjectionToken,
  aiProviderInstanceListForKindInjectionToken,
  aiProviderInstanceNameInjectionToken,
  getAiProviderInstanceFieldBunch,
  loadFormValuesForKindInjectionToken,
  pingAiProviderForKindInjectionToken,
  removeAiProviderInstanceForKindInjectionToken,
  updateAiProviderInstanceForKindInjectionToken,
} from "./contracts.ts";

/**
 * What the model token resolves to in the end, derived from the token so that `createProvider`
 * can't drift from what the engine expects of it.
 */
type Provider = Awaited<ReturnType<ReturnType<FactoryFor<typeof aiModelInjectionToken>>>>;

/** What every kind has, beside fields of its own. */
type CommonField =
  "modelIds" | "temperature" | "contextWindowSize" | "maxOutputTokens" | "systemPrompt";

/**
 * Even a required field can be undefined here, as nothing keeps an instance from lacking it. This
 * is why providers give defaults when they destructure the values.
 */
type Values<Name extends string> = Readonly<Record<Name, string | undefined>>;

/**
 * Blank parts are dropped, so "a, ,b," gives "a" and "b", and a missing text gives no ids at all.
 */
const toModelIds = (text = "") =>
  text
    .split(",")
    .map((id) => id.trim())
    .filter(Boolean);

/** Some models refuse any temperature, so they are given none that the user has not set. */
const getTemperature = ({ temperature }: { readonly temperature?: string | undefined }) =>
  temperature === undefined ? {} : { temperature: Number(temperature) };

/**
 * Declares a kind of providers, whose instances the user sets up by their fields. A profile is a model of an
 * instance, and has both their ids.
 */
export const declareAiProviderKind = <Name extends string>({
  kind,
  name,
  priority,
  storageKeyPrefix,
  fields: fieldsByName,
  defaults,
  createProvider,
}: {
  /**
   * Goes into the ids of the injectables and selects the tokens by `for`, so two declarations must
   * not share one.
   */
  readonly kind: AiProviderKind;
  /**
   * Shown for the kind, and also the name of an instance that the user has left without one.
   */
  readonly name: string;
  readonly priority: number;
  /**
   * The first part of each storage key of the kind. Changing it would leave the stored instances
   * behind.
   */
  readonly storageKeyPrefix: string;
  /** In the order of the form. */
  readonly fields: Readonly<
    Record<Name, Omit<AiProviderInstanceField, "id">> &
      Partial<Record<CommonField, Omit<AiProviderInstanceField, "id">>>
  >;
  readonly defaults: { readonly contextWindowSize: number; readonly maxOutputTokens: number };
  /**
   * Called anew for each model that is asked for and for each ping, so changed fields count from
   * the next request on. A ping passes values that may not have been saved.
   */
  readonly createProvider: (
    values: Values<Name>,
    settings: { readonly fetch: typeof fetch },
  ) => Promise<Provider>;
}) => {
  type FieldName = Name | CommonField;

  // The cast claims that all common fields are there, though a kind may leave some out, such as
  // the temperature. The storage segment is the name in kebab case: "maxOutputTokens" becomes
  // "max-output-tokens", so renaming a field also moves its stored value.
  const fields = mapValues(
    fieldsByName as Readonly<Record<FieldName, Omit<AiProviderInstanceField, "id">>>,
    (field, fieldName) =>
      getAiProviderInstanceFieldBunch<string>(
        { ...field, id: `${kind}-${fieldName}` },
        AiProviderInstanceFieldInput,
        {
          storageKeyPrefix,
          storageKeySegment: fieldName.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`),
          defaultValue: undefined,
        },
      ),
  );
  // Holds the declared fields alone, in their order of declaration, which the form follows.
  const fieldNames = Object.keys(fields) as FieldName[];
  const requiredFields = fieldNames.filter(
    (field) => (fieldsByName as Record<string, { required?: boolean }>)[field]?.required,
  );

  // The ids of the instances. An instance exists for the rest of the code once its id is in here,
  // whatever else is stored under that id.
  const list = make(`${kind}-instances`, (di) =>
    di.inject(getPersistedInjectionToken)(
      [storageKeyPrefix, "instances"],
      observable.array<string>([], { deep: false }),
    ),
  );

  // Kept apart from the fields, as a name belongs to the instance and is passed to `save` by the
  // caller instead of being read from a form value.
  const names = getInjectable({
    id: `${kind}-instance-name`,
    lifecycle: aiProviderInstanceLifecycle,
    instantiate: (di, instanceId) =>
      di.inject(getPersistedInjectionToken)(
        [storageKeyPrefix, instanceId, "name"],
        observable.box("", { deep: false }),
      ),
  });

  /** What requests to an instance use, read reactively and empty until it is loaded. */
  const readValue = (di: Pick<Di, "inject">, instanceId: string, field: FieldName) =>
    fields[field] && asReactive(di.inject(fields[field].outboundValue, instanceId)).get()?.get();

  // The awaiting counterpart of `readValue`, for requests that can't go on with values still being
  // loaded. It reads the declared fields, so a common field that the kind lacks is missing from
  // the result and counts as undefined.
  const loadValues = async (di: Pick<Di, "inject">, instanceId: string) => {
    const loaded = await Promise.all(
      fieldNames.map(async (field) => {
        const value = await di.inject(fields[field].outboundValue, instanceId);

        return [field, value.get()] as const;
      }),
    );

    return Object.fromEntries(loaded) as Values<FieldName>;
  };

  // Copies the shared form values to one instance. The form must have been filled for that very
  // instance before, or the values of another one would be written to it.
  const save = async (di: Pick<Di, "inject">, instanceId: string, instanceName: string) => {
    const kept = await Promise.all(
      fieldNames.map(async (field) => ({
        state: await di.inject(fields[field].state, instanceId),
        value: di.inject(fields[field].formValue).get(),
      })),
    );
    // The last await before the action. All states have to be at hand by then, since an action
    // can't span an await and observers would otherwise see a half-saved instance.
    const keptName = await di.inject(names, instanceId).promise();

    runInAction(() => {
      // A name of nothing but spaces falls back to that of the kind.
      keptName.set(instanceName.trim() || name);

      for (const { state, value } of kept) {
        // An untouched field stays undefined, while a cleared one is stored as an empty text.
        state.set(value?.trim());
      }
    });
  };

  // Cuts at the first slash, because ids of models may have slashes too: "abc/meta/llama" gives
  // "abc". The profile id must contain a slash, and ids of instances must not.
  const toInstanceId = (profileId: string) => profileId.slice(0, profileId.indexOf("/"));

  return getInjectableBunch({
    fields: getInjectableBunch(fields),
    list,
    names,

    kind: getInjectable({
      id: `ai-provider-kind-${kind}`,
      injectionToken: aiProviderKindInjectionToken,
      instantiate: () => kind,
    }),
    provider: getInjectable({
      id: `ai-provider-${kind}`,
      injectionToken: aiProviderInjectionToken,
      instantiate: () => ({ kind, priority }),
    }),
    providerName: getInjectable({
      id: `ai-provider-name-for-${kind}`,
      injectionToken: aiProviderNameInjectionToken.for(kind),
      instantiate: () => name,
    }),
    groupName: getInjectable({
      id: `ai-profile-group-name-for-${kind}`,
      injectionToken: aiProfileGroupNameInjectionToken.for(kind),
      // The name of the kind stands in while that of the instance is still being loaded, or when
      // it is empty.
      instantiate:
        (di) =>
        ({ aiProviderInstanceId }) =>
          di.inject(names, aiProviderInstanceId).reactive.current()?.get() || name,
    }),

    profiles: getInjectable({
      id: `ai-profiles-for-${kind}`,
      injectionToken: aiProfileProviderInjectionToken,
      // One profile for each model id of each instance, so an instance "abc" with "m1, m2" gives
      // "abc/m1" and "abc/m2". While the list or the model ids are loading, their profiles are
      // simply absent and appear once the computed runs again.
      instantiate: (di) =>
        computed(() =>
          (di.inject(list).reactive.current() ?? []).flatMap((aiProviderInstanceId) =>
            toModelIds(readValue(di, aiProviderInstanceId, "modelIds")).map((aiModelId) => ({
              id: `${aiProviderInstanceId}/${aiModelId}`,
              name: aiModelId,
              aiProviderInstanceId,
              aiModelId,
              aiProviderKind: kind,
            })),
          ),
        ),
    }),
    validator: getInjectable({
      id: `ai-profile-validator-for-${kind}`,
      injectionToken: aiProfileValidatorInjectionToken.for(kind),
      lifecycle: getKeyedSingletonLifecycle<string>(),
      // Counts as invalid until all required values are loaded, since `readValue` gives undefined
      // up to then. A kind without required fields is valid from the start.
      instantiate: (di, instanceId) =>
        computed(() => requiredFields.every((field) => readValue(di, instanceId, field))),
    }),
    configuration: getInjectable({
      id: `ai-model-configuration-for-${kind}`,
      injectionToken: aiModelConfigurationInjectionToken.for(kind),
      lifecycle: { id: "transient" },
      instantiate: async (di, profileId: string) => {
        const values = await loadValues(di, toInstanceId(profileId));
        // The user's size also bounds the default length of answers below. With defaults of 128000
        // and 16384, no size set gives 16384, as a quarter would be 32000, while a size of 8000
        // gives 2000. A length that the user has set is taken as it is.
        const size = Number(values.contextWindowSize ?? defaults.contextWindowSize);

        return {
          maxContextWindowTokens: size,
          // Small models are to have room for questions, too.
          maxOutputTokens: Number(
            values.maxOutputTokens ?? Math.min(defaults.maxOutputTokens, Math.floor(size / 4)),
          ),
          ...getTemperature(values),
        };
      },
    }),
    model: getInjectable({
      id: `ai-model-for-${kind}`,
      injectionToken: aiModelInjectionToken.for(kind),
      // Loads the values on each call instead of once per injectable, so a new key or address
      // needs no restart. The caller's `fetch` has precedence over the global one.
      instantiate:
        (di) =>
        async ({ profileId, fetch }) =>
          createProvider(await loadValues(di, toInstanceId(profileId)), {
            fetch: fetch ?? globalThis.fetch,
          }),
    }),
    directive: getInjectable({
      id: `custom-instructions-for-${kind}`,
      injectionToken: aiDirectiveInjectionToken.for(universalAiChatKind).for(kind),
      lifecycle: aiProviderInstanceLifecycle,
      instantiate: (di, instanceId) => ({
        orderNumber: 20,
        // Read when the content is asked for, so edits show up without making the directive anew.
        // Kinds without this field, and instances still loading, give an empty text.
        getContent: () => readValue(di, instanceId, "systemPrompt") ?? "",
      }),
    }),

    instances: getInjectable({
      id: `ai-provider-instances-of-${kind}`,
      injectionToken: aiProviderInstanceListForKindInjectionToken.for(kind),
      // The copy matters: it makes the computed depend on the elements and return a new array
      // after each change. Returning the observable array itself would give the same reference,
      // and observers of the computed would miss additions and removals.
      instantiate: (di) => computed(() => di.inject(list).reactive.current()?.slice() ?? []),
    }),
    instanceName: getInjectable({
      id: `ai-provider-instance-name-of-${kind}`,
      injectionToken: aiProviderInstanceNameInjectionToken.for(kind),
      lifecycle: getKeyedSingletonLifecycle<string>(),
      instantiate: (di, instanceId) =>
        computed(() => di.inject(names, instanceId).reactive.current()?.get() ?? ""),
    }),
    add: getInjectable({
      id: `add-ai-provider-instance-of-${kind}`,
      injectionToken: addAiProviderInstanceForKindInjectionToken.for(kind),
      instantiate: (di) => async (instanceName) => {
        const instanceId = di.inject(getRandomIdInjectionToken)();
        // Saved before the id is listed, so nobody sees an instance without its values, and a
        // failed save leaves no entry in the list.
        await save(di, instanceId, instanceName);
        const instances = await di.inject(list).promise();
        runInAction(() => void instances.push(instanceId));

        return instanceId;
      },
    }),
    update: getInjectable({
      id: `update-ai-provider-instance-of-${kind}`,
      injectionToken: updateAiProviderInstanceForKindInjectionToken.for(kind),
      instantiate: (di) => (instanceId, instanceName) => save(di, instanceId, instanceName),
    }),
    remove: getInjectable({
      id: `remove-ai-provider-instance-of-${kind}`,
      injectionToken: removeAiProviderInstanceForKindInjectionToken.for(kind),
      instantiate: (di) => async (instanceId) => {
        const instances = await di.inject(list).promise();
        // Unlisted first, so that the profiles and lists drop the instance before its name and
        // values go. An id that isn't in the list changes nothing here.
        runInAction(() => void instances.remove(instanceId));
        di.inject(names, instanceId).remove();

        for (const field of fieldNames) {
          di.inject(fields[field].persisted, instanceId).remove();
        }
      },
    }),

    loadForm: getInjectable({
      id: `load-form-values-of-${kind}`,
      injectionToken: loadFormValuesForKindInjectionToken.for(kind),
      // Has to run before the form is shown, as the form values outlive it and may still be those
      // of another instance. Without an id all of them become undefined, which gives an empty form
      // for a new instance.
      instantiate: (di) => async (instanceId) => {
        // Takes `state`, which `save` writes, and not the `outboundValue` that requests use, so
        // the form shows what was stored. Results keep the order of `fieldNames`, which the index
        // below relies on.
        const values = await Promise.all(
          fieldNames.map(async (field) =>
            instanceId === undefined
              ? undefined
              : (await di.inject(fields[field].state, instanceId)).get(),
          ),
        );

        runInAction(() => {
          for (const [index, field] of fieldNames.entries()) {
            di.inject(fields[field].formValue).set(values[index]);
          }
        });
      },
    }),
    form: getInjectable({
      id: `ai-provider-instance-form-of-${kind}`,
      injectionToken: aiProviderInstanceFormInjectionToken.for(kind),
      instantiate: () => () => (
        <Div $flex={{ direction: "vertical", gap: "m" }}>
          {fieldNames.map((field) => (
            <Field key={field} component={fields[field].component} />
          ))}
        </Div>
      ),
    }),
    formValidity: getInjectable({
      id: `ai-provider-instance-form-validity-of-${kind}`,
      injectionToken: aiProviderInstanceFormValidityInjectionToken.for(kind),
      // Follows the form values and not the stored ones, so it changes while the user types.
      instantiate: (di) =>
        computed(() =>
          aggregateAiProviderInstanceFieldValidities(
            mapValues(fields, ({ validity, formValue }) =>
              di.inject(validity)(di.inject(formValue).get()),
            ),
          ),
        ),
    }),
    ping: getInjectable({
      id: `ping-ai-provider-of-${kind}`,
      injectionToken: pingAiProviderForKindInjectionToken.for(kind),
      // Tries what the form holds at the moment, without saving it. It resolves when the answer
      // has ended and throws the cause when the request fails.
      instantiate: (di) => async () => {
        // A value from the environment wins over the form. Blank texts become undefined, so an
        // empty temperature is left out instead of being sent as 0.
        const values = mapValues(
          fields,
          ({ envValue, formValue }) =>
            di.inject(envValue).get() ?? (di.inject(formValue).get()?.trim() || undefined),
        );
        // One model stands for all: with "m1, m2" only "m1" is asked.
        const [modelId = ""] = toModelIds(values.modelIds);
        const [{ streamText }, provider] = await Promise.all([
          import("ai"),
          createProvider(values, { fetch: di.inject(aiFetchForInjectionToken)("") }),
        ]);

        // As chats do: a server may have it that it can't stream.
        const { fullStream } = streamText({
          model: provider.languageModel(modelId),
          prompt: "Answer with OK.",
          ...getTemperature(values),
          maxOutputTokens: 16,
          maxRetries: 0,
          onError: noop,
        });

        // `streamText` reports failures as parts of the stream instead of throwing them, so the
        // stream has to be read to its end to learn whether the request worked. Without retries
        // the first failure shows at once.
        for await (const part of fullStream) {
          if (part.type === "error") {
            throw getCauseOfAiError(part.error);
          }
        }
      },
    }),
  });
};

/**
 * A component of its own, because `useInject` is a hook and so can't be called in the loop over
 * the fields.
 */
const Field = ({
  component,
}: {
  readonly component: ReturnType<typeof getAiProviderInstanceFieldBunch>["component"];
}) => {
  const Component = useInject(component);

  return <Component />;
};
