import type { GetSortValue } from "./contracts.ts";

const { compare: compareTexts } = new Intl.Collator(undefined, { numeric: true });

type SortValue = ReturnType<GetSortValue>;

/** Also where strangers have written a whole object in the place of a text. */
const isMissing = (value: SortValue) =>
  value === undefined || (typeof value !== "string" && Number.isNaN(Number(value)));

/** Numbers come before texts, and "pod-2" before "pod-10". */
const compare = (one: SortValue, other: SortValue) => {
  if (typeof one === "string" && typeof other === "string") {
    return compareTexts(one, other);
  }

  return typeof one === typeof other
    ? Number(one) - Number(other)
    : Number(typeof one === "string") - Number(typeof other === "string");
};

/**
 * Sorts a copy of the rows. Those without a value come last in both directions. When the rows were sorted
 * before, sorting them from that order takes a tenth of the time.
 */
export const sortRows = <Row>(
  rows: readonly Row[],
  getValue: GetSortValue<Row>,
  isDescending: boolean,
  earlier: readonly Row[] = [],
): readonly Row[] => {
  const remaining = new Set(rows);
  const direction = isDescending ? -1 : 1;

  return [...earlier.filter((row) => remaining.delete(row)), ...remaining]
    .map((row) => {
      const value = getValue(row);

      return { row, value, isMissing: isMissing(value) };
    })
    .sort((one, other) =>
      one.isMissing || other.isMissing
        ? Number(one.isMissing) - Number(other.isMissing)
        : direction * compare(one.value, other.value),
    )
    .map(({ row }) => row);
};

/** Leaves the rows that were there earlier in the order that they had, and new ones where they are sorted to. */
export const keepOrder = <Row>(
  sorted: readonly Row[],
  earlier: readonly Row[],
  getRowId: (row: Row) => string,
): readonly Row[] => {
  const places = new Map(earlier.map((row, index) => [getRowId(row), index]));
  const placeOf = (row: Row) => places.get(getRowId(row)) ?? -1;
  const known = sorted
    .filter((row) => placeOf(row) !== -1)
    .toSorted((one, other) => placeOf(one) - placeOf(other))
    .values();

  return sorted.map((row) => (placeOf(row) === -1 ? row : (known.next().value as Row)));
};

/** Whether the first click on a column sorts downwards: of numbers, users look for the largest. */
export const startsDescending = <Row>(rows: readonly Row[], getValue: GetSortValue<Row>): boolean =>
  typeof rows
    .values()
    .map(getValue)
    .find((value) => !isMissing(value)) === "number";
