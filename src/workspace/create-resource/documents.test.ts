/*
 * Fixes how a text is cut into documents and when it counts as holding a secret, with text that is
 * half typed or not valid YAML among the examples.
 */
import { expect, it } from "vitest";
import { mayHoldSecret, splitDocuments } from "./documents.ts";

it("sends each document as it was typed, and none that is empty", () => {
  // Joined by ---, the first and third parts hold only comments and drop out. The indented --- and
  // the one in a--- don't start a line, so they cut nothing, and the unclosed [ can't be parsed
  // but is kept.
  const text = [
    "# the first\n",
    "\nmode: 0400\n",
    "\n# nothing here\n",
    " # the last\nscript: |\n  ---\n  a--- b\nbroken: [",
  ].join("---");

  expect(splitDocuments(text)).toEqual([
    "\nmode: 0400\n",
    " # the last\nscript: |\n  ---\n  a--- b\nbroken: [",
  ]);
});

it.each([
  ["kind: Secret", true],
  ['{"kind":"Secret"', true],
  ["kind : 'Secret'\ndata: {x: [", true],
  ["kind: SecretStore", false],
  ["kind: ConfigMap\ndata: { text: Secret }", false],
])("knows whether %j may hold a secret", (text, expected) => {
  expect(mayHoldSecret(text)).toBe(expected);
});
