/*
 * Describes the form fields that kinds of providers share, with their labels, hints and
 * validators. Fixed fields are constants that a kind can spread and adjust, while those that
 * depend on the kind are made by functions. The validators get the text as typed.
 */
import type { AiProviderInstanceField } from "./contracts.ts";

// Fields that several kinds of providers have. All hold texts, an empty one being none.

type Field = Omit<AiProviderInstanceField, "id">;

/**
 * Empty is fine, as it means the default. " 4096 " passes because saving trims it, while "0", "-3"
 * and "1.5" fail.
 */
const isCount = {
  validate: (text: string) => text === "" || /^[1-9]\d*$/.test(text.trim()),
  message: "Enter a whole number",
};

export const apiKeyField: Field = { label: "API key", type: "password", required: true };

export const modelIdsField: Field = {
  label: "Model IDs",
  type: "string",
  required: true,
  hint: "As the provider names them, with commas between them",
  validators: [
    { validate: (text) => text.split(",").some((id) => id.trim()), message: "Enter a model ID" },
  ],
};

export const temperatureField: Field = {
  label: "Temperature",
  type: "string",
  hint: "From 0 for the same answer each time up to 2 for the most varied ones. Leave it empty for the model's own",
  validators: [
    {
      // Text that is no number becomes NaN, which fails both comparisons.
      validate: (text) => text === "" || (Number(text) >= 0 && Number(text) <= 2),
      message: "Enter a number from 0 to 2",
    },
  ],
};

/**
 * The size is merely shown as a placeholder. What applies to an empty field comes from the
 * `defaults` of the kind, so both must get the same number.
 */
export const getContextWindowField = (size: number): Field => ({
  label: "Context window",
  type: "string",
  placeholder: String(size),
  hint: "How many tokens the models can read",
  validators: [isCount],
});

export const getMaxOutputField = (size: number): Field => ({
  label: "Longest answer",
  type: "string",
  placeholder: String(size),
  hint: "How many tokens the models may write",
  validators: [isCount],
});

export const systemPromptField: Field = {
  label: "Custom instructions",
  type: "textarea",
  hint: "Told to the models before each conversation",
};

export const getAddressField = (label: string, placeholder: string): Field => ({
  label,
  type: "string",
  required: true,
  placeholder,
  validators: [
    {
      // `URL.parse` gives null for what it can't read, which fails the test. "localhost:11434/v1"
      // fails too, as "localhost:" is taken for its protocol.
      validate: (text) => /^https?:$/.test(URL.parse(text)?.protocol ?? ""),
      message: "Enter an address that begins with http:// or https://",
    },
  ],
});
