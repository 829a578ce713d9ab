import { isPlainObject } from "es-toolkit";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";

type CsvRecord = Readonly<Record<string, unknown>>;

/**
 * Reads and writes CSV without throwing. The first line holds the names of the fields; what lies
 * deeper in a record has a column of its own: `{ owner: { name } }` is in "owner.name".
 */
export const csv = {
  stringify: withTryForResult(
    (records: readonly CsvRecord[], { isForSpreadsheet = false } = {}) => {
      const rows = records.map((record) => new Map(fieldsOf(record)));
      const names = [...new Set(rows.flatMap((row) => [...row.keys()]))];

      return [names, ...rows.map((row) => names.map((name) => row.get(name) ?? ""))]
        .map((cells) => (isForSpreadsheet ? cells.map(withoutFormula) : cells).map(quote).join(","))
        .join("\n");
    },
  ),

  parse: withTryForResult((text: string): Record<string, string>[] => {
    const [names = [], ...rows] = readRows(text);

    return rows.map((row, index) => {
      if (row.length !== names.length) {
        throw new SyntaxError(`Record ${index + 1} has ${row.length} fields, not ${names.length}`);
      }

      return Object.fromEntries(names.map((name, column) => [name, row[column] ?? ""]));
    });
  }),
};

const fieldsOf = (record: CsvRecord, prefix = ""): (readonly [name: string, text: string])[] =>
  Object.entries(record).flatMap(([name, value]) =>
    isPlainObject(value) && Object.keys(value).length > 0
      ? fieldsOf(value as CsvRecord, `${prefix}${name}.`)
      : [[`${prefix}${name}`, toText(value)] as const],
  );

const toText = (value: unknown) =>
  typeof value === "object" && value !== null && !(value instanceof Date)
    ? JSON.stringify(value)
    : String(value ?? "");

/**
 * Spreadsheets run what begins so, though a stranger may have written it. After an apostrophe it is text. Some of them
 * part fields at semicolons or tabs as well, and then see beginnings where we see none.
 */
const withoutFormula = (text: string) =>
  text
    .split(/([;\t\r\n])/)
    .map((part) => (/^[=+\-@]/.test(part) && Number.isNaN(Number(part)) ? `'${part}` : part))
    .join("");

const quote = (text: string) => (/[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text);

/** A field, in quotes or not, and what ends it. */
const field = /(?:"([^"]*(?:""[^"]*)*)"|([^",\r\n]*))(,|\r\n|\r|\n|$)/gy;

const readRows = (text: string) => {
  const rows: string[][] = [];
  let row: string[] = [];

  for (const [, quoted, plain = "", end] of text.replace(/^\ufeff/, "").matchAll(field)) {
    row.push(quoted?.replaceAll('""', '"') ?? plain);

    if (end === ",") {
      continue;
    }

    const isBlankLine = row.length === 1 && row[0] === "";

    if (!isBlankLine) {
      rows.push(row);
    }

    if (end === "") {
      return rows;
    }

    row = [];
  }

  throw new SyntaxError(`Misplaced quote in record ${rows.length}`);
};
