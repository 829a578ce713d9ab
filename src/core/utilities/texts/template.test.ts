/*
 * Checks two ways to fill tags in braces. One goes over its own result until nothing changes, so
 * values may bring in further tags; the other reads the template once. Both gather the tags
 * without a value into one error.
 */
import { describe, expect, it } from "vitest";
import {
  fillTemplateOnce,
  replaceTagsWithValues,
  replaceTagsWithValuesUnsafe,
} from "./template.ts";

describe("replaceTagsWithValues", () => {
  // Falsy values such as 0, null and false leave nothing behind, while undefined would keep the
  // tag. "$& $1" comes through as written because the replacement is given as a function.
  it.each([
    ["kubectl {cmd} {args.0}", { cmd: "get", args: ["pods"] }, "kubectl get pods"],
    ["{a}", { a: "{b}", b: "x" }, "x"],
    ["{a}{a}-{b}", { a: 1, b: true }, "11-true"],
    ["[{a}{b}{c}]", { a: 0, b: null, c: false }, "[]"],
    ["{a}", { a: "$& $1" }, "$& $1"],
    ["--patch {a} {b}", { a: { b: { c: 1 } }, b: [1, {}] }, '--patch {"b":{"c":1}} [1,{}]'],
  ])("fills %s with %j", (template, values, expected) => {
    expect(replaceTagsWithValues(template)(values)).toBe(expected);
  });

  it("names the tags without a value", () => {
    const template = "{a} {missing} {other}";

    expect(() => replaceTagsWithValues(template)({ a: 1 })).toThrow(
      new Error('Missing value for "{missing}", "{other}".'),
    );
    expect(replaceTagsWithValuesUnsafe(template)({ a: 1 })).toBe("1 {missing} {other}");
  });

  // More passes than distinct tags filled means a circle: the first case fills one tag and throws
  // at pass 2, the second fills two and throws at pass 3.
  it.each([{ a: "{a}{a}" }, { a: "{b}", b: "{a}" }])("ends also for %j", (values) => {
    expect(() => replaceTagsWithValues("{a}")(values)).toThrow("contain each other without end");
  });

  it("refuses what is no text", () => {
    expect(() => replaceTagsWithValues(undefined as never)({})).toThrow(
      "Non-string input encountered.",
    );
  });
});

describe("fillTemplateOnce", () => {
  const values = new Map([
    ["a", "{b}"],
    ["b", "$&"],
  ]);
  const fill = (template: string) => fillTemplateOnce(template, (path) => values.get(path));

  it("looks for tags in the template only", () => {
    // A tag can't hold quotes or braces, so the JSON around "{b}" stays and only the inner tag is
    // filled.
    expect(fill(`{a} {b} {a} --patch {"name":"{b}"}`)).toBe(`{b} $& {b} --patch {"name":"$&"}`);
  });

  it("names the tags without a value", () => {
    expect(() => fill("{a} {missing} {other}")).toThrow(
      new Error('Missing value for "{missing}", "{other}".'),
    );
  });
});
