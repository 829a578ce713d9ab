import { isEqual, isPlainObject } from "es-toolkit";

/** A value as it is now, with what the user has changed since he began. */
export type Merged = {
  readonly value: unknown;
  /** Whether others have changed the same, which is replaced. */
  readonly isClash: boolean;
};

/** Lists are taken as a whole, since nobody knows which of their elements are the same. */
export const mergeChanges = (before: unknown, edited: unknown, current: unknown): Merged => {
  if (isEqual(before, edited)) {
    return { value: current, isClash: false };
  }

  if (!isPlainObject(before ?? {}) || !isPlainObject(edited) || !isPlainObject(current)) {
    return { value: edited, isClash: !isEqual(before, current) && !isEqual(edited, current) };
  }

  const merged = [...new Set([...Object.keys(current), ...Object.keys(edited)])].map(
    (name) =>
      [
        name,
        mergeChanges((before as typeof current | undefined)?.[name], edited[name], current[name]),
      ] as const,
  );

  return {
    value: Object.fromEntries(
      merged.flatMap(([name, { value }]) => (value === undefined ? [] : [[name, value]])),
    ),
    isClash: merged.some(([, { isClash }]) => isClash),
  };
};
