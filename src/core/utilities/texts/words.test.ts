/*
 * Checks how names are cut into words for camel case keys, and into texts and numbers for sorting.
 */
import { expect, it } from "vitest";
import { getConvertedParts, toCamelCase } from "./words.ts";

it.each([
  ["api-version", "apiVersion"],
  ["Max_Items", "maxItems"],
  ["HTTPRequest.header", "httpRequestHeader"],
  ["k8sVersion", "k8sVersion"],
  ["größe_über alles", "größeÜberAlles"],
])("toCamelCase writes the key %s as %s", (key, expected) => {
  expect(toCamelCase({ [key]: 1 })).toEqual({ [expected]: 1 });
});

it("toCamelCase reaches into lists and records, and leaves the rest as it is", () => {
  const created_at = new Date();

  expect(toCamelCase([{ a_b: { c_d: [{ e_f: "g_h" }] }, created_at }])).toEqual([
    { aB: { cD: [{ eF: "g_h" }] }, createdAt: created_at },
  ]);
});

// Only parts made of digits become numbers: "07" gives 7, while "1e5" stays a text. A leading
// separator leaves an empty first part.
it.each([
  ["app_1.20-rc.3", ["app", 1, 20, "rc", 3]],
  ["a/--\\07", ["a", 7]],
  ["-1e5", ["", "1e5"]],
])("getConvertedParts of %s", (text, expected) => {
  expect(getConvertedParts(text)).toEqual(expected);
});
