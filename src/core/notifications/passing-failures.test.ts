/*
 * Checks that forgetting one key takes away only the failure shown under it.
 */
import { expect, it } from "vitest";
import { createPassingFailures } from "./contracts.ts";

it("takes a failure away with the next try of the same, and leaves the others", () => {
  const shown = new Set<unknown>();
  // Stands in for the real notifications: the returned closer removes the message again.
  const failures = createPassingFailures((message) => {
    shown.add(message);

    return () => void shown.delete(message);
  });
  failures.show("web", "Failed to restart web");
  failures.show("mail", "Failed to restart mail");
  failures.forget("web");

  expect([...shown]).toEqual(["Failed to restart mail"]);
});
