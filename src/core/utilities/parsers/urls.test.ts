/*
 * Pins how URLs are built from templates, matched against patterns, parsed and read for flags.
 * Each building row goes through both the options form and the positional form, which have to
 * agree.
 */
import { describe, expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import {
  buildURL,
  getBooleanFromSearchParams,
  url,
  urlBuilderFor,
  urlPathMatcher,
} from "./urls.ts";

describe("urls", () => {
  it.each([
    ["app/open/pods", { query: { tab: "logs", filter: undefined } }, "app/open/pods?tab=logs"],
    ["/a", { query: { none: null } }, "/a"],
    ["/a", { query: {}, fragment: "top" }, "/a#top"],
    ["/a", { query: { q: "b c&d", n: 0 } }, "/a?q=b+c%26d&n=0"],
    ["/pods/:name/logs", { params: { name: "a/b?c" } }, "/pods/a%2Fb%3Fc/logs"],
  ])("builds %s with %j", (template, options, built) => {
    // The positional form takes no options object, so what a row leaves out is filled in here with
    // empty values, which add nothing to the URL.
    const { params, query, fragment } = { params: {}, query: {}, fragment: "", ...options };

    expect(buildURL(template, options)).toBe(built);
    expect(urlBuilderFor(template).compile(params, query, fragment)).toBe(built);
  });

  it("finds the parameters in a path", () => {
    const match = urlPathMatcher("/api/:name");

    expect(match("/api/pods")).toEqual({ parameters: { name: "pods" } });
    // The escaped slash doesn't split the segment: the path is matched first and the parameter
    // decoded afterwards.
    expect(match("/api/a%2Fb")).toEqual({ parameters: { name: "a/b" } });
    expect(match("/other")).toBeUndefined();
    expect(match("/api/%E0")).toBeUndefined();
  });

  it("reads absolute URLs", () => {
    expect(url.parse("https://a.example/b")).toEqual(result.ok(new URL("https://a.example/b")));
    expect(url.parse("/b")).toEqual(result.error(expect.any(TypeError)));
  });

  it("reads flags", () => {
    // `a` has no value and reads as an empty string, while `f` is absent and falls back to false.
    const parameters = new URLSearchParams("a&b=true&c=1&d=false&e=0");

    expect([..."abcdef"].filter((name) => getBooleanFromSearchParams(parameters, name))).toEqual([
      ..."abc",
    ]);
  });
});
