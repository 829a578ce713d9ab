/*
 * Tries json in both directions, with a reviver and with indentation, and for failures that come
 * back as error results.
 */
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { json } from "./json.ts";

it("reads and writes JSON", () => {
  expect(json.parse("null")).toEqual(result.ok(null));
  expect(json.parse("[1, 2]", { reviver: (_, value) => (value === 1 ? "one" : value) })).toEqual(
    result.ok(["one", 2]),
  );
  expect(json.stringify({ a: 1 }, { space: 2 })).toEqual(result.ok('{\n  "a": 1\n}'));
});

it("gives an error for what is no JSON, and what has none", () => {
  const circle: { self?: unknown } = {};
  circle.self = circle;

  expect(json.parse("{")).toEqual(result.error(expect.any(SyntaxError)));
  expect(json.stringify(circle)).toEqual(result.error(expect.any(TypeError)));
  // JSON.stringify gives undefined here without throwing, so json.stringify throws the TypeError
  // itself.
  expect(json.stringify(undefined)).toEqual(result.error(expect.any(TypeError)));
});
