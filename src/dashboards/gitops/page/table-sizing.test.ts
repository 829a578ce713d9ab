/*
 * Checks the height that getTableSizing settles on for limits, chosen heights and missing rows.
 */
import { expect, it } from "vitest";
import { getTableSizing } from "./table-sizing.ts";

// A row takes 20 + 16 = 36 pixels and the header 47, so three rows make 155, five 227 and one 83.
it.each([
  ["as its rows up to a limit", 155, { rowCount: 3, maxRows: 5 }],
  ["as the limit where there are more", 227, { rowCount: 8, maxRows: 5 }],
  ["as one row where there is none", 83, { rowCount: 0, maxRows: 5 }],
  ["as chosen", 300, { rowCount: 3, maxRows: 5, height: 300 }],
  ["as one row where less was chosen", 83, { rowCount: 3, maxRows: 5, height: 50 }],
  ["as its panel without a limit", undefined, { rowCount: 3 }],
])("makes a table as high %s", (_, shownHeight, { height, ...options }: Options) => {
  const sizing = getTableSizing({
    lineHeight: 20,
    maxRows: undefined,
    resize: { height },
    ...options,
  });

  expect(sizing.shownHeight).toBe(shownHeight);
});

type Options = {
  readonly rowCount: number;
  readonly maxRows?: number;
  readonly height?: number;
};
