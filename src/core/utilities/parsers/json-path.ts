import { memoize } from "es-toolkit";
import { JSONPathEnvironment, jsonpath } from "json-p3";
import { isObject } from "#core/utilities/values/defined.ts";

const { SliceSelector, WildcardSelector } = jsonpath.selectors;

/** "/", "\" and "-" cannot stand in a name after a point. */
const needsQuotes = /[/\\-]/;

const quoteSegment = (segment: string, index: number) => {
  const afterPoint = index === 0 ? segment : `.${segment}`;

  if (!needsQuotes.test(segment)) {
    return afterPoint;
  }

  const bracket = segment.lastIndexOf("[");

  if (bracket === -1) {
    return `['${segment}']`;
  }

  const name = segment.slice(0, bracket);

  return needsQuotes.test(name) ? `['${name}']${segment.slice(bracket)}` : afterPoint;
};

/**
 * Writes a path as kubectl has it for a reader of JSONPath:
 *
 *     ".metadata.labels.app\.kubernetes\.io/name" // $.metadata.labels['app.kubernetes.io/name']
 */
export const convertKubectlJsonPathToNodeJsonPath = (path: string): string => {
  const expression = path.replace(/^\$/, "").replace(/^\./, "");

  // A point after a backslash belongs to a name, and one in brackets to what stands there.
  const quoted = needsQuotes.test(expression)
    ? expression
        .split(/(?<=\w)\.(?![^[]*\])/)
        .map(quoteSegment)
        .join("")
    : expression;

  const relative = quoted
    .replace(/\.\.$/, "")
    .replace(/\.\.\.(?=.)/g, "..")
    .replaceAll("\\", "")
    .replaceAll("[]", "[0]");

  return relative.startsWith("[") ? `$${relative}` : `$.${relative}`;
};

// Paths come from clusters, which may not have us run their code: the reader compares values, and
// knows no functions, among them those for regular expressions, which can take forever.
const environment = new JSONPathEnvironment();
environment.functionRegister.clear();

// Each step to all depths and each further selector multiplies what a path reads. With four of them, a
// large object takes ten seconds.
const multipliers = /\.\.|,/g;
const quotedTexts = /'[^']*'|"[^"]*"/g;

/** A list has one path for each column, and reads it for every row. */
const compile = memoize((path: string) => {
  const expression = convertKubectlJsonPathToNodeJsonPath(path);
  const unquoted = expression.replace(quotedTexts, "");
  const multiplications = unquoted.match(multipliers) ?? [];
  // It would read the whole object again for each part that it looks at.
  const hasFilterOfRoot = unquoted.lastIndexOf("$") > 0;

  if (multiplications.length > 2 || hasFilterOfRoot) {
    throw new Error(`The path reads too much: ${path}`);
  }

  return environment.compile(expression);
});

/**
 * The value at a path in an object, or a list of all that does when the path has a wildcard or a slice:
 * `safeJSONPathValue(pod, ".spec.containers[*].name")`.
 */
export const safeJSONPathValue = (value: object, path: string): unknown => {
  try {
    const query = compile(path);
    const json = value as Parameters<typeof query.query>[0];

    const selectsMany = query.segments
      .flatMap((segment) => segment.selectors)
      .some((each) => each instanceof WildcardSelector || each instanceof SliceSelector);

    return selectsMany ? query.query(json).values() : query.match(json)?.value;
  } catch (error) {
    console.warn("[JSON-PATH]: failed to parse jsonpath", error);

    return undefined;
  }
};

/** Writes what a path has led to into the cell of a table. */
export const formatJSONValue = (value: unknown): string => {
  if (Array.isArray(value)) {
    return value.map(formatJSONValue).join(", ");
  }

  return isObject(value) ? JSON.stringify(value) : String(value ?? "");
};
