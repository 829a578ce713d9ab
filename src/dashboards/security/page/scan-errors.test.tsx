/*
 * Checks which error texts get an explanation, and that the others give undefined.
 */
import { isValidElement } from "react";
import { expect, it } from "vitest";
import { getHumanReadableErrorMessage } from "./scan-errors.tsx";

const explain = (text: string) =>
  getHumanReadableErrorMessage(new Error(text), {
    openLinkInBrowser: async () => {},
    logError: () => {},
  });

it.each([
  [
    'Get "https://reg.corp:5000/v2/": dial tcp: no such host',
    "Network connection issue (reg.corp:5000)",
  ],
  ["dial tcp 10.0.0.1:443: i/o timeout", "Network connection issue"],
  ['Get "https://[": dial tcp', undefined],
  [
    "The first run cannot skip downloading DB",
    "Vulnerability database unavailable, try importing it",
  ],
  ["something else", undefined],
])("explains %j", (text, message) => {
  expect(explain(text)).toBe(message);
});

// This explanation contains a button, so it is an element and not a string.
it("leads to the guide of AWS where its credentials are at fault", () => {
  expect(isValidElement(explain("UnrecognizedClientException: invalid token"))).toBe(true);
});
