type AnyRecord = Readonly<Record<string, unknown>>;

/**
 * Whether two records hold the same. The plain objects and lists in them are compared by what they hold,
 * since components write them anew at every rendering: `$flex={{ direction: "vertical" }}`.
 */
export const holdsTheSame = (one: AnyRecord, other: AnyRecord): boolean =>
  haveSameFields(one, other, isSameValue);

const isSameValue = (one: unknown, other: unknown) =>
  one === other || (isPlain(one) && isPlain(other) && haveSameFields(one, other, Object.is));

const haveSameFields = (
  one: AnyRecord,
  other: AnyRecord,
  isSame: (one: unknown, other: unknown) => boolean,
) => {
  for (const name in one) {
    if (!isSame(one[name], other[name])) {
      return false;
    }
  }

  for (const name in other) {
    if (!(name in one)) {
      return false;
    }
  }

  return true;
};

const isPlain = (value: unknown): value is AnyRecord => {
  if (typeof value !== "object" || value === null) {
    return false;
  }

  const prototype = Object.getPrototypeOf(value);

  return prototype === Object.prototype || prototype === Array.prototype;
};
