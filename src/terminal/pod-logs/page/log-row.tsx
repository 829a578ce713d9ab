import Anser, { type AnserJsonEntry } from "anser";
import type { CSSProperties, ReactNode } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";
import type { LogLine } from "../contracts.ts";
import { type FormattedContent, formatLine, type LineFormat } from "../format-line.ts";
import { findMatches, type Match } from "../search-lines.ts";
import { toPlainText } from "../text-widths.ts";

const decorations: Readonly<Record<string, CSSProperties>> = {
  bold: { fontWeight: "bold" },
  dim: { opacity: 0.5 },
  italic: { fontStyle: "italic" },
  hidden: { visibility: "hidden" },
  strikethrough: { textDecoration: "line-through" },
  underline: { textDecoration: "underline" },
  blink: { textDecoration: "blink" },
};

/** How a piece of a line looks that a program has coloured. */
export const getStyle = ({
  fg,
  bg,
  decorations: names,
}: Pick<AnserJsonEntry, "fg" | "bg" | "decorations">): CSSProperties | undefined => {
  const style = Object.assign(
    {},
    bg && { background: `rgb(${bg})` },
    // On a background of its own a colour is as the program wants it.
    fg && { color: bg ? `rgb(${fg})` : getReadableText(`rgb(${fg})`) },
    ...names.map((name) => decorations[name]),
  );

  return Object.keys(style).length > 0 ? style : undefined;
};

/** The same name always has the same colour. */
const getNameColor = (name: string): string => {
  let hash = 0;

  for (const character of name) {
    hash = (hash * 31 + (character.codePointAt(0) ?? 0)) % 360;
  }

  return `light-dark(hsl(${hash} 70% 32%), hsl(${hash} 70% 70%))`;
};

/** A text of which the matches that fall into it are marked. */
const markMatches = (
  text: string,
  start: number,
  matches: readonly Match[],
  activeMatch: Match | undefined,
): ReactNode => {
  const parts: ReactNode[] = [];
  let position = start;

  for (const match of matches) {
    const from = Math.max(match.start, start);
    const to = Math.min(match.end, start + text.length);

    if (from < to) {
      parts.push(
        text.slice(position - start, from - start),
        <mark key={from} className={match === activeMatch ? "active" : undefined}>
          {text.slice(from - start, to - start)}
        </mark>,
      );
      position = to;
    }
  }

  return parts.length === 0 ? text : [...parts, text.slice(position - start)];
};

const Content = ({
  content,
  matches,
  activeMatch,
}: {
  readonly content: string;
  readonly matches: readonly Match[];
  readonly activeMatch: Match | undefined;
}) => {
  if (!content.includes("\x1b")) {
    return markMatches(content, 0, matches, activeMatch);
  }

  let position = 0;

  return Anser.ansiToJson(content, { remove_empty: true }).map((piece) => {
    const start = position;
    position += piece.content.length;

    return (
      <span key={start} style={getStyle(piece)}>
        {markMatches(piece.content, start, matches, activeMatch)}
      </span>
    );
  });
};

export const LogRow = ({
  line,
  format,
  pattern,
  activeIndex,
}: {
  readonly line: LogLine;
  readonly format: LineFormat;
  readonly pattern: RegExp | undefined;
  /** Which of its matches the user is at. */
  readonly activeIndex: number | undefined;
}) => {
  const { timestamp, resourceName }: FormattedContent = formatLine(line, format);
  const matches = pattern ? findMatches(toPlainText(line.content), pattern) : [];

  return (
    <>
      {timestamp && <span className="LogTime">{timestamp} </span>}
      {resourceName && <span style={{ color: getNameColor(resourceName) }}>{resourceName} </span>}
      <Content
        content={line.content}
        matches={matches}
        activeMatch={activeIndex === undefined ? undefined : matches[activeIndex]}
      />
    </>
  );
};

export const logRowStylesheet = asStylesheet({
  id: "terminal/pod-logs/row",
  css: `
.LogTime { color: var(--textColorTertiary) }

.LogList mark {
  background: light-dark(#ffe58a, #6b5a12);
  color: inherit;

  &.active { background: var(--primary); color: #fff }
}
`,
});
