/**
 * Kinds of the pieces into which an expression is split for display. At each position, the reader
 * tries the patterns in turn, then a name, and at last takes a single character as unknown. Names
 * are sorted by fixed sets and by whether a parenthesis follows, so nothing is parsed and
 * malformed input does not throw.
 */
export type CelTokenKind =
  | "whitespace"
  | "string"
  | "number"
  | "operator"
  | "punctuation"
  | "keyword"
  | "macro"
  | "policy-var"
  | "function"
  | "identifier"
  | "unknown";

export type CelToken = { readonly kind: CelTokenKind; readonly value: string };

/**
 * Needs at least one digit: "1e" gives the number "1" and the identifier "e".
 */
const exponent = "(?:[eE][+-]?\\d+)";

// The first that fits holds, not the longest.
const patterns: readonly (readonly [kind: CelTokenKind, pattern: RegExp])[] = [
  ["whitespace", /\s+/y],
  ["string", /[bBrR]{0,2}(?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*')/sy],
  ["number", /0[xX][\da-fA-F]+u?/y],
  ["number", new RegExp(`\\d+\\.\\d*${exponent}?`, "y")],
  ["number", new RegExp(`\\.\\d+${exponent}?`, "y")],
  ["number", new RegExp(`\\d+${exponent}?u?`, "y")],
  ["operator", /==|!=|<=|>=|&&|\|\||[!?:<>+\-*/%=]/y],
  ["punctuation", /[(){}[\],.;]/y],
];

const keywords = new Set(["true", "false", "null", "in"]);
const macros = new Set(["has", "all", "exists", "exists_one", "map", "filter"]);
const policyVariables = new Set([
  "object",
  "oldObject",
  "request",
  "params",
  "namespaceObject",
  "authorizer",
  "variables",
  "Object",
]);

const matchAt = (pattern: RegExp, source: string, position: number): string | undefined => {
  // The patterns are sticky and match only at this very index. They are shared and keep it between
  // calls, so it is set each time.
  pattern.lastIndex = position;

  return pattern.exec(source)?.[0];
};

/**
 * Keywords and policy variables go first, so "in (" stays a keyword although a parenthesis
 * follows. A macro's name without one, such as a field called "map", is an identifier.
 */
const classify = (name: string, isCalled: boolean): CelTokenKind => {
  if (keywords.has(name)) {
    return "keyword";
  }

  if (policyVariables.has(name)) {
    return "policy-var";
  }

  if (isCalled) {
    return macros.has(name) ? "macro" : "function";
  }

  return "identifier";
};

const readToken = (source: string, position: number): CelToken => {
  for (const [kind, pattern] of patterns) {
    const value = matchAt(pattern, source, position);

    if (value) {
      return { kind, value };
    }
  }

  const name = matchAt(/[A-Za-z_][A-Za-z\d_]*/y, source, position);

  if (name) {
    const isCalled = matchAt(/\s*\(/y, source, position + name.length) !== undefined;

    return { kind: classify(name, isCalled), value: name };
  }

  // Takes exactly one UTF-16 unit, so the loop in tokenizeCel moves on whatever the source holds.
  return { kind: "unknown", value: source.charAt(position) };
};

/** Splits an expression of the Common Expression Language for display. Joined, the tokens are the source. */
export const tokenizeCel = (source: string): readonly CelToken[] => {
  const tokens: CelToken[] = [];

  for (let position = 0; position < source.length; ) {
    const token = readToken(source, position);
    tokens.push(token);
    position += token.value.length;
  }

  return tokens;
};
