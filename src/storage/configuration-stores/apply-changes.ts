import { isEqual, isPlainObject } from "es-toolkit";

type Fields = Readonly<Record<string, unknown>>;

/**
 * Makes to `current` the changes that lead `from` one state `to` another, and keeps all others that were
 * made to `current` meanwhile. Objects are changed field by field, lists of records record by record:
 *
 *     applyChanges({ a: 1, b: 2 }, { a: 1, b: 1 }, { a: 3, b: 1 }) // { a: 3, b: 2 }
 */
export const applyChanges = (current: unknown, from: unknown, to: unknown): unknown => {
  if (isEqual(from, to)) {
    return current;
  }

  if (isEqual(from, current)) {
    return to;
  }

  // What is missing was empty: a store may leave out a group of fields without values.
  if (isPlainObject(current) && isPlainObject(from ?? {}) && isPlainObject(to ?? {})) {
    const fields = applyToFields(current, (from ?? {}) as Fields, (to ?? {}) as Fields);

    return to === undefined && Object.keys(fields).length === 0 ? undefined : fields;
  }

  return applyToRecords(current, from ?? [], to) ?? to;
};

const applyToFields = (current: Fields, from: Fields, to: Fields): Fields =>
  Object.fromEntries(
    Object.keys({ ...current, ...to })
      .map((key) => [key, applyChanges(current[key], from[key], to[key])] as const)
      .filter(([, value]) => value !== undefined),
  );

const applyToRecords = (current: unknown, from: unknown, to: unknown) => {
  const currentRecords = getRecordsByKey(current);
  const fromRecords = getRecordsByKey(from);
  const toRecords = getRecordsByKey(to);

  if (!currentRecords || !fromRecords || !toRecords) {
    return undefined;
  }

  const hasOrderChanged = !isEqual(
    Array.from(fromRecords.keys()).filter((key) => toRecords.has(key)),
    Array.from(toRecords.keys()).filter((key) => fromRecords.has(key)),
  );
  const [first, second] = hasOrderChanged
    ? [toRecords, currentRecords]
    : [currentRecords, toRecords];

  return Array.from(new Set([...first.keys(), ...second.keys()]))
    .filter((key) => toRecords.has(key) || !fromRecords.has(key))
    .map((key) => applyChanges(currentRecords.get(key), fromRecords.get(key), toRecords.get(key)))
    .filter((record) => record !== undefined);
};

/** Nothing for what is no list of records that can be told apart. */
const getRecordsByKey = (list: unknown): ReadonlyMap<unknown, Fields> | undefined => {
  if (!Array.isArray(list) || !list.every(isPlainObject)) {
    return undefined;
  }

  // A record without an id is known by all that it holds.
  const records = new Map(list.map((record) => [record.id ?? JSON.stringify(record), record]));

  return records.size === list.length ? records : undefined;
};
