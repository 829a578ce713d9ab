/*
 * Sorts amounts with the callback of a quantity column, to show that size counts and not spelling.
 */
import { expect, it } from "vitest";
import { sortRows } from "#ui/components/table/sort-rows.ts";
import { getQuantityColumn } from "./value-columns.tsx";

it("orders amounts by how much they are, whatever their units", () => {
  const { sortingCallback } = getQuantityColumn<string>("Size", 80, (size) => size);

  // As text "1Gi" would precede "500Mi", yet 1Gi is 1024Mi. The empty amount goes last.
  expect(sortRows(["20Gi", "", "1Gi", "500Mi", "1Ti"], sortingCallback ?? String, false)).toEqual([
    "500Mi",
    "1Gi",
    "20Gi",
    "1Ti",
    "",
  ]);
});
