/*
 * Holds the ready-made validators of inputs and the list of those that apply through props alone.
 * useValidation filters that list by condition and then calls validate with the text and the
 * props, from which limits and messages are taken.
 */
import { url } from "#core/utilities/parsers/urls.ts";
import type { InputProps, InputValidator } from "./input-props.ts";

type ConditionalValidator = InputValidator & {
  readonly condition: (props: InputProps) => boolean;
};

/** `inputValidator({ message: "Too short", validate: (value) => value.length > 3 })` */
export const inputValidator = (validator: InputValidator): InputValidator => validator;

export const isRequiredValidator = inputValidator({
  message: "This field is required",
  validate: (value) => value.trim() !== "",
});

export const isUrlValidator = {
  message: "Wrong url format",
  // Empty text passes, so that an optional field can stay blank.
  validate: (value: string): boolean => value === "" || url.parse(value).isOk,
};

/**
 * Starts and ends with a letter or digit, with dashes only between: "my-app" fits, "-app" and
 * "app-" don't. The limit of 253 applies to the whole name, dots included.
 */
const label = "[a-z0-9]([-a-z0-9]*[a-z0-9])?";
const systemName = new RegExp(`^${label}(\\.${label})*$`);

/** Whether an object of a cluster can have such a name. */
export const isSystemName = (name: string): boolean => systemName.test(name) && name.length <= 253;

/** A validator for names of objects in a cluster. */
export const systemNameValidator = inputValidator({
  message:
    "A system name must be lowercase DNS labels separated by dots. DNS labels are alphanumerics and dashes enclosed by alphanumerics.",
  validate: isSystemName,
});

export const maxLengthValidator = inputValidator({
  message: (_, { maxLength }) => `Maximum length is ${maxLength}`,
  // Without a maxLength the limit is infinite and any text passes.
  validate: (value, { maxLength = Number.POSITIVE_INFINITY }) => value.length <= maxLength,
});

/**
 * Keeps 0 as a real limit. An empty string has to be left out, since Number("") is 0 and would
 * become a bound.
 */
const isGiven = (limit: unknown) => limit !== undefined && limit !== "";

/**
 * The validators that every input has whose props ask for them. An empty text is wrong only where it is
 * required.
 */
export const conditionalValidators: readonly ConditionalValidator[] = [
  { ...isRequiredValidator, condition: ({ required }) => Boolean(required) },
  {
    condition: ({ type }) => type === "email",
    message: "Must be an email",
    // Asks for one @ with something on both sides and no spaces, so "a@b" passes without a dot.
    validate: (value) => value === "" || /^[^\s@]+@[^\s@]+$/.test(value),
  },
  {
    condition: ({ type }) => type === "number",
    message: (_, { min, max }) =>
      [
        "Invalid number",
        isGiven(min) ? `at least ${min}` : "",
        isGiven(max) ? `at most ${max}` : "",
      ]
        .filter(Boolean)
        .join(", "),
    // Both bounds are inclusive. With min 1 and max 10, "10" passes, while "11" fails with
    // "Invalid number, at least 1, at most 10".
    validate: (value, { min, max }) => {
      const number = Number(value);

      return (
        value === "" ||
        (!Number.isNaN(number) &&
          !(isGiven(min) && number < Number(min)) &&
          !(isGiven(max) && number > Number(max)))
      );
    },
  },
  { ...isUrlValidator, condition: ({ type }) => type === "url" },
  {
    condition: ({ minLength }) => Boolean(minLength),
    message: (_, { minLength }) => `Minimum length is ${minLength}`,
    validate: (value, { minLength = 0 }) => value === "" || value.length >= minLength,
  },
];
