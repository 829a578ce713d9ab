/*
 * Checks both property readers with text and list paths, each called with both arguments at once
 * and with one after the other.
 */
import { expect, it } from "vitest";
import { getFrom, getSafeFrom } from "./property-path.ts";

const pod = { kind: "Pod", spec: { containers: [{ image: "some-image" }], node: undefined } };

// `node` is there but holds `undefined`. `getSafeFrom` asks whether the property exists, not what
// it holds, and so does not throw.
it.each([
  ["spec.containers[0].image", "some-image"],
  [["spec", "containers", 0, "image"], "some-image"],
  ["spec.node", undefined],
])("finds the property at %j", (path, expected) => {
  expect([getFrom(pod, path), getFrom(pod)(path)]).toEqual([expected, expected]);
  expect([getSafeFrom(pod, path), getSafeFrom(pod)(path)]).toEqual([expected, expected]);
});

it("tells what there is in place of an unknown property", () => {
  expect(getFrom(pod, "spec.some.thing")).toBeUndefined();
  // The message lists the keys of the whole object, not those of `spec`.
  expect(() => getSafeFrom(pod, "spec.some")).toThrow(
    new Error(
      'Tried to get unknown property "spec.some" from an object. Available properties are:\n\nkind\nspec',
    ),
  );
});
