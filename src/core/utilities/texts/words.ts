import { isPlainObject } from "es-toolkit";

const separators = /[^\p{L}\p{N}]+/u;

/** Between "max" and "Items" in "maxItems", and between "HTTP" and "Request" in "HTTPRequest". */
const caseChanges = /(?<=[\p{Ll}\p{N}])(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll})/u;

const capitalize = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

const camelCase = (text: string) =>
  text
    .split(separators)
    .flatMap((part) => part.split(caseChanges))
    .filter(Boolean)
    .map((word) => word.toLowerCase())
    .map((word, index) => (index === 0 ? word : capitalize(word)))
    .join("");

/**
 * Writes the keys of records in camel case, at every depth:
 *
 *     toCamelCase({ "api-version": { Max_Items: 3 } }) // { apiVersion: { maxItems: 3 } }
 */
export const toCamelCase = (value: unknown): unknown => {
  if (Array.isArray(value)) {
    return value.map(toCamelCase);
  }

  return isPlainObject(value)
    ? Object.fromEntries(
        Object.entries(value).map(([key, property]) => [camelCase(key), toCamelCase(property)]),
      )
    : value;
};

/** `getConvertedParts("app_1.20-rc.3")` gives `["app", 1, 20, "rc", 3]`, by which names sort as people expect. */
export const getConvertedParts = (text: string): (string | number)[] =>
  text.split(/[-_./\\]+/).map((part) => (/^\d+$/.test(part) ? Number(part) : part));
