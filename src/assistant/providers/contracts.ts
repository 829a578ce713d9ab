/*
 * Defines what a kind of AI provider offers to the rest of the application: its fields, their
 * validity, and tokens for what can be done with its instances. A field has two separate values,
 * one that the open form edits and one kept for each instance; nothing here copies between them,
 * which is left to the tokens that load, add and update. Requests use the outbound value, where
 * the environment comes before what is kept. Validity is computed per field and then aggregated
 * for the form.
 */
import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import { type ComponentType, createElement } from "react";
import { aiProviderInstanceLifecycle } from "#core/ai-engine/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent } from "#core/container/components/injection-token-component.tsx";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getInjectionToken, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import type { Migration } from "#storage/persisted-state/migrations/contracts.ts";

// A provider instance is one configured connection to a provider of models. Its kind says what fields it has.

export type AiProviderInstanceField<Value = string> = {
  /**
   * Also the prefix of the ids of the field's injectables, so two fields with the same id would
   * clash in one container.
   */
  readonly id: string;
  readonly label: string;
  readonly type: "string" | "password" | "number" | "textarea";
  readonly required?: boolean;
  /** The environment variable that takes the place of whatever the user has entered. */
  readonly envVar?: string;
  /**
   * They run on text, not on the typed value, and so serve both the form's value and the raw
   * environment variable.
   */
  readonly validators?: readonly {
    readonly validate: (text: string) => boolean;
    readonly message: string | ((text: string) => string);
  }[];
  /** Reads the text of the environment variable. */
  readonly parseValue?: (text: string) => Value;
  /** Gives the text that validators see. */
  readonly formatValue?: (value: Value) => string;
  readonly placeholder?: string;
  readonly hint?: string;
};

export type FieldValidity = {
  readonly isValid: boolean;
  readonly errors: readonly string[];
  /**
   * True when the environment supplies the value, in which case what the form holds isn't checked.
   */
  readonly isEnvConfigured: boolean;
};

export type FormValidity = {
  readonly isValid: boolean;
  /** By the ids of the fields. */
  readonly fieldErrors: Readonly<Record<string, readonly string[]>>;
  /**
   * Ids of fields, a subset of the keys of `fieldErrors`.
   */
  readonly missingRequiredFields: readonly string[];
};

export const createValidAiProviderInstanceFieldValidity = (
  isEnvConfigured = false,
): FieldValidity => ({ isValid: true, errors: [], isEnvConfigured });

export const createInvalidAiProviderInstanceFieldValidity = (
  errors: readonly string[],
  isEnvConfigured = false,
): FieldValidity => ({ isValid: false, errors, isEnvConfigured });

export const createValidAiProviderInstanceFormValidity = (): FormValidity => ({
  isValid: true,
  fieldErrors: {},
  missingRequiredFields: [],
});

/** Takes the validities by the ids of their fields. */
export const aggregateAiProviderInstanceFieldValidities = (
  validities: Readonly<Record<string, FieldValidity>>,
): FormValidity => {
  const invalid = Object.entries(validities).filter(([, { isValid }]) => !isValid);

  // A field counts as missing when one of its errors contains "required" in any case, so the
  // wording of messages matters here. With `a` valid, `b` failing with "Key is required" and `c`
  // with "Too long", `fieldErrors` has `b` and `c`, and `missingRequiredFields` has `b` alone.
  return {
    isValid: invalid.length === 0,
    fieldErrors: Object.fromEntries(invalid.map(([id, { errors }]) => [id, errors])),
    missingRequiredFields: invalid
      .filter(([, { errors }]) => errors.some((error) => /required/i.test(error)))
      .map(([id]) => id),
  };
};

export type FieldInputProps<Value = unknown> = {
  readonly value: IComputedValue<Value | undefined>;
  readonly setValue: (value: Value) => void;
  /**
   * Typed with `never` so that one type of component fits fields of different values; the bunch
   * below casts its field to it.
   */
  readonly fieldDef: AiProviderInstanceField<never>;
  readonly validity: IComputedValue<FieldValidity>;
  readonly isEnvConfigured: IComputedValue<boolean>;
  readonly envValue: IComputedValue<Value | undefined>;
  readonly onBlur?: () => void;
};

/** The input of one field. */
export const AiProviderInstanceFieldInput = getInjectionTokenComponent<FieldInputProps<never>>({
  id: "ai-provider-instance-field-input",
});

/** Declares a field: what the form holds, what is kept for each instance, and what requests use. */
export const getAiProviderInstanceFieldBunch = <Value>(
  field: AiProviderInstanceField<Value>,
  Input: ComponentType<FieldInputProps<never>>,
  {
    storageKeyPrefix,
    storageKeySegment,
    defaultValue,
  }: {
    readonly storageKeyPrefix: string;
    readonly storageKeySegment: string;
    /** Of a field that was never set. */
    readonly defaultValue: Value | undefined;
  },
) => {
  const { id, envVar, validators = [], parseValue, formatValue } = field;

  const envValue = make(`${id}-env-value`, (di): IComputedValue<Value | undefined> => {
    const variable = envVar && di.inject(environmentVariableInjectionToken2, envVar);

    // A variable that is empty or fails a validator counts as not set, with no error shown. If a
    // validator wants digits and the text is "abc", this is undefined and the user's own value
    // stays in use. Without `parseValue` the text itself is the value, which suits fields of
    // strings.
    return computed(() => {
      const text = variable ? variable.get() : undefined;

      return text && validators.every(({ validate }) => validate(text))
        ? (parseValue ?? ((value) => value as Value))(text)
        : undefined;
    });
  });

  // Follows the accepted value and not the mere presence of the variable, so a rejected text
  // doesn't mark the field as configured.
  const isEnvConfigured = make(`${id}-is-env-configured`, (di) => {
    const value = di.inject(envValue);

    return computed(() => value.get() !== undefined);
  });

  const validity = make(`${id}-validity`, (di) => {
    const isConfigured = di.inject(isEnvConfigured);

    return (value: Value | undefined): FieldValidity => {
      // Comes before the other checks: a required field that is empty in the form is still valid
      // when the environment fills it.
      if (isConfigured.get()) {
        return createValidAiProviderInstanceFieldValidity(true);
      }

      const text =
        value === undefined ? "" : formatValue ? formatValue(value) : String(value ?? "");

      // Returns before the validators, so an empty required field has this one error. Its word
      // "required" is what the aggregation looks for. An empty field that isn't required goes on
      // to the validators, which then see an empty text.
      if (field.required && text === "") {
        return createInvalidAiProviderInstanceFieldValidity([`${field.label} is required`]);
      }

      const errors = validators
        .filter(({ validate }) => !validate(text))
        .map(({ message }) => (typeof message === "function" ? message(text) : message));

      return errors.length > 0
        ? createInvalidAiProviderInstanceFieldValidity(errors)
        : createValidAiProviderInstanceFieldValidity();
    };
  });

  // Not bound to an instance: the form edits this one box, whichever instance it was opened for.
  // `deep: false` keeps an object or array as it is, so a change shows when a new value is set,
  // not when the old one is altered in place.
  const formValue = make(
    `${id}-form-value`,
    (): IObservableValue<Value | undefined> => observable.box(defaultValue, { deep: false }),
  );

  // One box for each instance, stored under the prefix, the instance's id and the segment. These
  // parts make up the storage key, so changing one of them loses sight of values stored before.
  const persisted = getInjectable({
    id: `${id}-persisted`,
    lifecycle: aiProviderInstanceLifecycle,
    instantiate: (di, instanceId) =>
      di.inject(getPersistedInjectionToken)(
        [storageKeyPrefix, instanceId, storageKeySegment],
        observable.box<Value | undefined>(defaultValue, { deep: false }),
      ),
  });

  // The same value as `persisted`, but as a promise to await before reading it.
  const state = getInjectable({
    id: `${id}-state`,
    lifecycle: aiProviderInstanceLifecycle,
    instantiate: (di, instanceId) => di.inject(persisted, instanceId).promise(),
  });

  const outboundValue = getInjectable({
    id: `${id}-outbound-value`,
    lifecycle: aiProviderInstanceLifecycle,
    // Waits for the kept value first, then gives a computed that follows later changes of both the
    // environment and the box. An empty text that was kept counts as no value.
    instantiate: async (di, instanceId) => {
      const fromEnvironment = di.inject(envValue);
      const kept = await di.inject(state, instanceId);

      return computed(() => fromEnvironment.get() ?? (kept.get() || undefined));
    },
  });

  const component = make(`${id}-component`, (di): ComponentType => {
    const value = di.inject(formValue);
    const getValidity = di.inject(validity);

    // Built once, outside the render, so that the input gets the same computeds each time it
    // renders.
    const props: FieldInputProps<Value> = {
      value: computed(() => value.get()),
      // Inputs may call this from any handler, and MobX wants changes of observables to happen in
      // an action.
      setValue: (next) => runInAction(() => value.set(next)),
      fieldDef: field as unknown as AiProviderInstanceField<never>,
      validity: computed(() => getValidity(value.get())),
      isEnvConfigured: di.inject(isEnvConfigured),
      envValue: di.inject(envValue),
    };

    return () => createElement(Input, props as unknown as FieldInputProps<never>);
  });

  return getInjectableBunch({
    envValue,
    isEnvConfigured,
    validity,
    formValue,
    component,
    persisted,
    state,
    outboundValue,
  });
};

// What a kind of provider does with its instances. Each by the kind.

/** Adds an instance with what the form holds, and gives its id. */
export const addAiProviderInstanceForKindInjectionToken = getInjectionToken<
  (name: string) => Promise<string>
>({ id: "add-ai-provider-instance-for-kind" });

/** Writes what the form holds into an instance. */
export const updateAiProviderInstanceForKindInjectionToken = getInjectionToken<
  (instanceId: string, name: string) => Promise<void>
>({ id: "update-ai-provider-instance-for-kind" });

/** Lets the form hold what an instance has, or what a new one begins with. */
export const loadFormValuesForKindInjectionToken = getInjectionToken<
  (instanceId: string | undefined) => Promise<void>
>({ id: "load-form-values-for-kind" });

/**
 * Takes the id alone; unlike adding, updating and pinging, it has no need of what the form holds.
 */
export const removeAiProviderInstanceForKindInjectionToken = getInjectionToken<
  (instanceId: string) => Promise<void>
>({ id: "remove-ai-provider-instance-for-kind" });

/** Tries what the form holds. Rejects when the provider doesn't answer. */
export const pingAiProviderForKindInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "ping-ai-provider-for-kind",
});

/**
 * Observable, so whoever shows the instances of a kind follows additions and removals. The strings
 * are the ids that the tokens above take.
 */
export const aiProviderInstanceListForKindInjectionToken = getInjectionToken<
  IComputedValue<readonly string[]>
>({ id: "ai-provider-instance-list-for-kind" });

/** An instance's name, by its id. */
export const aiProviderInstanceNameInjectionToken = getInjectionToken<
  IComputedValue<string>,
  string
>({ id: "ai-provider-instance-name" });

export const aiProviderInstanceFormInjectionToken = getInjectionToken<ComponentType>({
  id: "ai-provider-instance-form",
});

/**
 * The aggregated validity of the form's fields, for those who need to know whether it can be saved
 * without knowing its fields.
 */
export const aiProviderInstanceFormValidityInjectionToken = getInjectionToken<
  IComputedValue<FormValidity>
>({ id: "ai-provider-instance-form-validity" });

export const aiProviderInstanceMigrationInjectionToken = getInjectionToken<Migration>({
  id: "ai-provider-instance-migration",
});

/** Where the form of an instance was opened, and what for. */
export const aiProviderInstanceModalTelemetryContextInjectionToken = getServiceInjectionToken<
  IObservableValue<{ readonly mode: string; readonly uiOrigin: string } | undefined>
>("ai-provider-instance-modal-telemetry-context");

// What the preferences show of a kind, by the kind

export const providerDescriptionInjectionToken = getInjectionToken<ComponentType>({
  id: "provider-description",
});

export const preferencesOfAiProviderInjectionToken = getInjectionToken<ComponentType>({
  id: "preferences-of-ai-provider",
});
