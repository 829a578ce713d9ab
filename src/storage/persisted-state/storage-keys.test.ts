import { expect, it } from "vitest";
import { toStorageKeySegment } from "./contracts.ts";
import { toValidKeyPart } from "./persistables/contracts.ts";
import { toValidKey, toValidKeyPrefix } from "./storage-keys.ts";

const characters = "Only lowercase letters, dashes, underscores, dots, and numbers are allowed";

it.each([
  [[], "[]. Must be non-empty."],
  [["a", ""], '["a", ""]. All parts must be non-empty.'],
  [["a", "B"], `["a", "B"]. ${characters}.`],
  [["a", "-"], '["a", "-"]. Each part must start with a lowercase alphanumeric character.'],
  [["a."], '["a."]. Each part must end with a lowercase alphanumeric character.'],
])("refuses the key %j", (key, reason) => {
  expect(() => toValidKey(key)).toThrow(
    `Tried to get a persisted, but encountered an invalid storage key: ${reason}`,
  );
});

it("takes a text for the key with that part, and less for a prefix", () => {
  expect(toValidKey("expandable-states")).toEqual(["expandable-states"]);
  expect([[], ["-a."]].map(toValidKeyPrefix)).toEqual([[], ["-a."]]);
  expect(() => toValidKeyPrefix(["a", "B"])).toThrow(characters);
});

// What users keep is kept under these: they must never change.
it("makes key parts of any text", () => {
  const texts = ["cluster-common", "a_b", "a.b", "My Feature", "ABC", "-x-", "!!!", ""];
  expect(texts.map(toValidKeyPart)).toEqual([
    ...["cluster-common", "a_b", "a.b", "my-feature-3c52eb31"],
    ...["abc-5c842f6b", "x-414f9517", "2d53a722", "811c9dc5"],
  ]);
  expect(["abc", "a_b", "ABC"].map(toStorageKeySegment)).toEqual([
    "abc-1a47e90b",
    "a-b-1ba46871",
    "abc-5c842f6b",
  ]);
});
