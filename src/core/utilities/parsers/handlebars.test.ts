/*
 * Compiles small templates and renders them, to tell faults found at compile time from those found
 * in rendering.
 */
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { HandlebarsException, handlebars } from "./handlebars.ts";

it("fills templates with values as they are", () => {
  const render = unwrapResult(handlebars.compile("Hello {{name}}"));

  expect(render({ name: "x" })).toEqual(result.ok("Hello x"));
  expect(render({ name: "<a & b=='c'>" })).toEqual(result.ok("Hello <a & b=='c'>"));
});

it("gives an error for faulty templates, and for faults that show only in use", () => {
  expect(handlebars.compile("{{#if a}}").isOk).toBe(false);

  // An unknown helper is no fault of syntax, so compile succeeds and only rendering gives the
  // error.
  const render = unwrapResult(handlebars.compile("{{shout name}}"));
  expect(render({})).toEqual(result.error(expect.any(HandlebarsException)));
});
