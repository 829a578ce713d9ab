import { isPlainObject } from "es-toolkit";
import { mergeChanges } from "#core/utilities/values/merge-changes.ts";
import { yaml } from "./yaml.ts";

/**
 * The text of an object as it is now, with what the user has changed since he began, and whether others have changed
 * the same. Nothing where a text holds no object.
 */
export const mergeYaml = (
  before: string,
  edited: string,
  current: string,
): { readonly text: string; readonly isClash: boolean } | undefined => {
  const objects = [before, edited, current].map((text) => {
    const parsed = yaml.parse(text);

    return parsed.isOk ? (parsed.value ?? {}) : undefined;
  });

  if (!objects.every(isPlainObject)) {
    return undefined;
  }

  const { value, isClash } = mergeChanges(...(objects as [object, object, object]));
  const content = value as Readonly<Record<string, unknown>>;
  const merged = [yaml.rewrite(edited, content), yaml.stringify(content)].find((its) => its.isOk);

  return merged?.isOk ? { text: merged.value, isClash } : undefined;
};
