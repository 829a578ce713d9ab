import { isEqual } from "es-toolkit";
import { isPlainRecord } from "#kube/api/documents.ts";

/**
 * An object as it is now, with what the user has changed since he began. Lists are taken as a whole, since nobody
 * knows which of their elements are the same.
 */
export const mergeChanges = (before: unknown, edited: unknown, current: unknown): unknown => {
  if (isEqual(before, edited)) {
    return current;
  }

  if (!isPlainRecord(before) || !isPlainRecord(edited) || !isPlainRecord(current)) {
    return edited;
  }

  const names = new Set([...Object.keys(current), ...Object.keys(edited)]);

  return Object.fromEntries(
    [...names]
      .map((name) => [name, mergeChanges(before[name], edited[name], current[name])] as const)
      .filter(([, value]) => value !== undefined),
  );
};
