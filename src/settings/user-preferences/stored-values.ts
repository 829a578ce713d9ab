import { isObject } from "#core/utilities/values/defined.ts";
import { hasStringProperty, hasTypedProperty, isNumber } from "#core/utilities/values/guards.ts";

// Tests of what the file holds, which the user or another version may have written.

export const isListOf = (isItem: (item: unknown) => boolean) => (raw: unknown) =>
  Array.isArray(raw) && raw.every(isItem);

export const isOneOf = (values: readonly unknown[]) => (raw: unknown) => values.includes(raw);

export const isAtLeast = (minimum: number) => (raw: unknown) => isNumber(raw) && raw >= minimum;

export const isSyncedKubeconfig = (raw: unknown) =>
  isObject(raw) && hasStringProperty(raw, "filePath");

/** The choice of a theme: either it matches another, or it has an id. */
export const isMatchOrId = (match: string, id: string) => (raw: unknown) =>
  isObject(raw) &&
  (hasTypedProperty(raw, match, (value) => value === true) ||
    (hasTypedProperty(raw, match, (value) => value === false) && hasStringProperty(raw, id)));
