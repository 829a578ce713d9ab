import { compile, match } from "path-to-regexp";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { isDefined } from "#core/utilities/values/defined.ts";

type Parameters = Readonly<Record<string, string>>;
type Query = Readonly<Record<string, unknown>>;

export type URLOptions = {
  readonly params?: Parameters;
  /** Missing values are left out. */
  readonly query?: Query;
  readonly fragment?: string;
};

export const url = {
  /** Reads an absolute URL without throwing. */
  parse: withTryForResult((text: string) => new URL(text)),
};

/** `buildURL("/pods/:name", { params: { name: "web" }, query: { tab: "logs" } })` is "/pods/web?tab=logs". */
export const buildURL = (
  pathTemplate: string,
  { params = {}, query = {}, fragment = "" }: URLOptions = {},
): string => {
  const given = Object.entries(query).filter(([, value]) => isDefined(value));
  const search = new URLSearchParams(
    given.map(([name, value]) => [name, String(value)]),
  ).toString();

  return [
    compile(pathTemplate)(params),
    search === "" ? "" : `?${search}`,
    fragment === "" ? "" : `#${fragment}`,
  ].join("");
};

export const buildURLPositional =
  (pathTemplate: string) =>
  (params?: Parameters, query?: Query, fragment?: string): string =>
    buildURL(pathTemplate, {
      ...(params && { params }),
      ...(query && { query }),
      ...(fragment && { fragment }),
    });

export const urlBuilderFor = (pathTemplate: string) => ({
  compile: buildURLPositional(pathTemplate),
});

export type PathMatch = { readonly parameters: Parameters };

/** `urlPathMatcher("/api/:name")("/api/pods")?.parameters` is `{ name: "pods" }`. */
export const urlPathMatcher = (pathPattern: string) => {
  // Throws for a path with a broken escape such as %E0, which then matches nothing.
  const matchPath = withTryForResult(match<Record<string, string>>(pathPattern));

  return (path: string): PathMatch | undefined => {
    const matched = unwrapResultOrUndefined(matchPath(path));

    return matched ? { parameters: { ...matched.params } } : undefined;
  };
};

/** True for `?name`, `?name=true` and `?name=1`. */
export const getBooleanFromSearchParams = (searchParams: URLSearchParams, name: string): boolean =>
  ["", "true", "1"].includes(searchParams.get(name) ?? "false");
