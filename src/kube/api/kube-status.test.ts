/*
 * Checks that the texts of refused changes lose the objects and patches they quote but keep the
 * reason for the refusal.
 */
import { expect, it } from "vitest";
import { withoutQuotedObjects } from "./kube-status.ts";

// A row ending in `undefined` takes the default `expected = told`, so its text must come back
// unchanged: in the last one, `Invalid value` follows `type:`, not `patch:`.
it.each([
  [
    ` "" is invalid: patch: Invalid value: "{\\"data\\":{\\"a\\":\\"open sesame\\"}}": illegal base64 data at input byte 3`,
    "illegal base64 data at input byte 3",
  ],
  [
    `The request is invalid: patch: Invalid value: "map[data:map[a:open sesame] b:\\"c\\"]": illegal base64 data`,
    "The request is invalid: illegal base64 data",
  ],
  [
    `Error from server (Forbidden): error when applying patch:\n{"stringData":{"a":"open sesame"}}\nto:\nResource: "/v1, Resource=secrets"\nName: "s", Namespace: "default"\nfor: "STDIN": error when patching "STDIN": secrets "s" is forbidden`,
    `Error from server (Forbidden): error when patching "STDIN": secrets "s" is forbidden`,
  ],
  ['Secret "s" is invalid: type: Invalid value: "other": field is immutable', undefined],
])("quotes no object of a refused change: %s", (told, expected = told) => {
  expect(withoutQuotedObjects(told)).toBe(expected);
});
