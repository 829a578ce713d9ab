/*
 * Turns a value into a text for the console, whatever its type. The exported function tries the
 * detailed description and falls back to the type and the reason if that throws, as a getter or an
 * invalid date can make it do.
 */
import { toPrintable } from "#core/utilities/texts/printable.ts";
import { isDefined, isObject } from "#core/utilities/values/defined.ts";

const longestText = 200;

/** A text that tells apart the values that a state can have. */
export const describeValue = (value: unknown): string => {
  try {
    return describe(value);
  } catch (error) {
    const reason = error instanceof Error ? error.message : "unknown error";

    return `[${isObject(value) ? nameOfClass(value) : typeof value}] (stringify failed: ${reason})`;
  }
};

const describe = (value: unknown) => {
  if (typeof value === "function") {
    return `[Function: ${value.name || "anonymous"}]`;
  }

  // `String` also takes symbols, which a template literal would throw on.
  if (!isObject(value) || value instanceof RegExp) {
    return String(value);
  }

  if (value instanceof Date) {
    return value.toISOString();
  }

  const json = JSON.stringify(toPrintable(value));

  if (Array.isArray(value)) {
    return `Array(${value.length}): ${json}`;
  }

  if (value instanceof Map || value instanceof Set) {
    return `${nameOfClass(value)}(${value.size}): ${json}`;
  }

  const keys = Object.keys(value);
  // The keys a, b, c and d give `a, b, c...`; without keys the braces are left out altogether.
  const shownKeys = keys.slice(0, 3).join(", ") + (keys.length > 3 ? "..." : "");
  const text = `[${nameOfClass(value)}]${shownKeys && ` {${shownKeys}}`}: ${json}`;

  return text.length > longestText ? `${text.slice(0, longestText)}...` : text;
};

/**
 * An object made with `Object.create(null)` has no constructor, and counts as `Object`.
 */
const nameOfClass = (value: object) =>
  isDefined(value.constructor) ? value.constructor.name : "Object";
