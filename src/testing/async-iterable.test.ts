/*
 * Reads the mock in a for await loop while the test pushes two items and then a failure.
 */
import { expect, it } from "vitest";
import { getAsyncIterableMock } from "./async-iterable.ts";

it("is read as the test has something come", async () => {
  const lines = getAsyncIterableMock<string>();
  const seen: string[] = [];
  const reading = (async () => {
    for await (const line of lines) {
      seen.push(line);
    }
  })();

  await lines.push("one");
  expect(seen).toEqual(["one"]);

  // Attached before the failure, as the rejection would otherwise go unhandled meanwhile.
  const failure = expect(reading).rejects.toThrow("lost");
  await lines.push("two");
  await lines.fail(new Error("lost"));
  await failure;
  expect(seen).toEqual(["one", "two"]);
});
