/*
 * Checks that the records of several origins end up in one list in a fixed order, and that a
 * lookup by name returns only a turned-on record from the other origin.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import {
  combineInstalledExtensionRecords,
  type ExtensionOrigin,
  type InstalledExtensionRecord,
  type InstalledExtensionStatus,
  turnedOnTwinOf,
} from "./contracts.ts";

const getRecord = (
  name: string,
  origin: ExtensionOrigin,
  status: InstalledExtensionStatus = "enabled",
): InstalledExtensionRecord => ({ id: name, name, origin, status, openDetails: () => {} });

it("lists the extensions of all origins by their names", async () => {
  // The public records come first and out of order, so the expected result can only come from the
  // sort: by name, then by origin.
  const records = await combineInstalledExtensionRecords([
    Promise.resolve(computed(() => [getRecord("b", "Public"), getRecord("a", "Public")])),
    Promise.resolve(computed(() => [getRecord("a", "Local")])),
  ]);

  expect(records.get().map(({ name, origin }) => `${name} ${origin}`)).toEqual([
    "a Local",
    "a Public",
    "b Public",
  ]);
});

it("finds the one that runs from the other origin", () => {
  const twin = getRecord("a", "Public", "incompatible");
  // Neither may match: the first is of the asking origin, the second is turned off.
  const others = [getRecord("a", "Local"), getRecord("a", "Public", "disabled")];

  expect(turnedOnTwinOf([...others, twin], "a", "Local")).toBe(twin);
  expect(turnedOnTwinOf(others, "a", "Local")).toBeUndefined();
});
