/*
 * Checks the padding of cells, also where a row has fewer than others.
 */
import { expect, it } from "vitest";
import { getTableWithEqualColumnWidths } from "./text-table.ts";

it("pads each column to its widest cell", () => {
  const rows = [["a", "bbb"], ["cc", "d"], ["e"]];

  expect(getTableWithEqualColumnWidths(rows)).toBe("a \tbbb\ncc\td  \ne ");
});
