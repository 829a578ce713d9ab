import { getFrom } from "#core/utilities/collections/property-path.ts";
import { isObject } from "#core/utilities/values/defined.ts";

const tags = /\{(.*?)\}/g;

/** Braces around double quotes are JSON. */
const tagsThatNeedValues = /\{([^"{}]+)\}/g;

const assertText = (template: unknown) => {
  if (typeof template !== "string") {
    throw new Error("Non-string input encountered.");
  }
};

const assertNoneMissing = (missing: readonly string[]) => {
  if (missing.length > 0) {
    throw new Error(`Missing value for ${missing.map((tag) => `"${tag}"`).join(", ")}.`);
  }
};

const toText = (value: unknown) => {
  if (!value) {
    return "";
  }

  return isObject(value) ? JSON.stringify(value) : String(value);
};

/** As `replaceTagsWithValues`, but tags without a value stay. */
export const replaceTagsWithValuesUnsafe =
  (template: string) =>
  (values: unknown): string => {
    assertText(template);

    const filled = new Set<string>();

    const fill = (text: string, pass: number): string => {
      // Values lead to other values at most once each, unless they go round in circles.
      if (pass > filled.size) {
        throw new Error(`Values of the template "${template}" contain each other without end`);
      }

      const next = [...text.matchAll(tags)].reduce((current, [tag, path]) => {
        const value = getFrom(values, path as string);

        if (value === undefined) {
          return current;
        }

        filled.add(tag);

        return current.replace(tag, () => toText(value));
      }, text);

      return next === text ? text : fill(next, pass + 1);
    };

    return fill(template, 0);
  };

/**
 * Fills the tags of a template, and those in the values in turn:
 *
 *     replaceTagsWithValues("kubectl {command} {names.0}")({ command: "get", names: ["pods"] })
 */
export const replaceTagsWithValues =
  (template: string) =>
  (values: unknown): string => {
    const text = replaceTagsWithValuesUnsafe(template)(values);

    assertNoneMissing(text.match(tagsThatNeedValues) ?? []);

    return text;
  };

/** Fills the tags of the template, and leaves what looks like tags in the values alone. */
export const fillTemplateOnce = (
  template: string,
  getValue: (path: string) => string | undefined,
): string => {
  assertText(template);

  const missing: string[] = [];

  const text = template.replace(tagsThatNeedValues, (tag, path) => {
    const value = getValue(path);

    if (value === undefined) {
      missing.push(tag);
    }

    return value ?? "";
  });

  assertNoneMissing(missing);

  return text;
};
