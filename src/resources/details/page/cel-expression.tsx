/*
 * Splits an expression with `tokenizeCel` and draws each token as a span coloured by its kind,
 * with an optional label above.
 */
import type { ReactNode } from "react";
import type { ColorName } from "#ui/elements/colors.ts";
import { Code, Div, Span } from "#ui/elements/elements.ts";
import { type CelTokenKind, tokenizeCel } from "./tokenize-cel.ts";

/**
 * Partial, so a kind without an entry simply gets no colour of its own.
 */
const colors: Readonly<Partial<Record<CelTokenKind, ColorName | "textDefault" | "textMuted">>> = {
  keyword: "primary",
  macro: "primary",
  "policy-var": "warning",
  function: "primary",
  identifier: "textDefault",
  string: "success",
  number: "success",
  operator: "critical",
  punctuation: "textMuted",
  unknown: "critical",
};

/** Shows an expression of the Common Expression Language in colours. */
export const CelExpression = ({
  source,
  label,
}: {
  readonly source: string;
  readonly label?: ReactNode;
}) => {
  // Tokens follow each other without separators, and `pre-wrap` keeps the spaces and line breaks
  // in their values. Kinds repeat, so the index makes the keys unique.
  const code = (
    <Code
      $block
      $padding="xs"
      $backgroundColor="grey70"
      $color="textDefault"
      $style={{ whiteSpace: "pre-wrap" }}
    >
      {tokenizeCel(source).map(({ kind, value }, index) => (
        <Span
          key={`${index}-${kind}`}
          $color={colors[kind]}
          $font={{ bold: kind === "keyword" || kind === "macro" }}
        >
          {value}
        </Span>
      ))}
    </Code>
  );

  // Compares with undefined only, so a label of null or "" still brings the wrapper and its bold
  // line.
  return label === undefined ? (
    code
  ) : (
    <Div $flex={{ direction: "vertical", gap: "xxs" }}>
      <Span $font={{ bold: true }}>{label}</Span>
      {code}
    </Div>
  );
};
