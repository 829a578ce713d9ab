/*
 * Turns a log entry into colored text for a terminal. `readEntry` first sorts the entry into
 * message, errors and fields; stacks, fields and causes then become one flat list of lines, which
 * is numbered and drawn as a bracket below the message. Nothing is kept between calls: the caller
 * measures the elapsed time.
 */
import { inspect, styleText } from "node:util";
import { type LogEntry, type LogLevel, logLevels } from "#core/logging/contracts.ts";
import { causesOf, readEntry } from "./read-entry.ts";

const colors = {
  error: "red",
  warn: "yellow",
  info: "green",
  debug: "blue",
  silly: "magenta",
} as const satisfies Record<LogLevel, string>;

type Style = Parameters<typeof styleText>[0];

/**
 * By default `styleText` asks whether the stream can show colors, and may then leave them out.
 * Here the text is styled regardless of where it goes.
 */
const style = (format: Style, text: string) => styleText(format, text, { validateStream: false });

/**
 * A value too wide for one line gives several, and each of them gets a number of its own.
 */
const linesOf = (value: unknown) =>
  inspect(value, {
    depth: 4,
    colors: true,
    maxArrayLength: 10,
    breakLength: 120,
    compact: Infinity,
  }).split("\n");

/**
 * The text that the console shows of an entry: the message, and below it whatever else was given, in a bracket.
 * `elapsed` is the time since the entry before, in milliseconds.
 */
export const formatForConsole = (entry: LogEntry, elapsed: number): string => {
  const { level } = entry;
  const { message, errors, fields } = readEntry(entry);
  const details = [
    ...errors.flatMap(({ stack }) => stack.split("\n")),
    ...(Object.keys(fields).length > 0 ? linesOf(fields) : []),
    ...errors.flatMap((error) => causesOf(error).flatMap(linesOfCause)),
  ];

  // Messages begin in one column, whatever their level.
  const longest = Math.max(...logLevels.map(({ length }) => length));
  // "error" has 5 letters and gets one space, "info" has 4 and gets two.
  const indentation = " ".repeat(longest + 1 - level.length);
  const gutter = (character: string) => `${indentation}${style([colors[level], "dim"], character)}`;
  // With 10 details this is 2, so the ninth is shown as "[ 9]" and brackets stay aligned.
  const digits = String(details.length).length;

  return [
    `${style(colors[level], level)}:${gutter(details.length > 0 ? "┏" : "▪")} ${message} ${style(["dim", "italic"], formatElapsed(elapsed))}`,
    ...details.map((line, index) => {
      const count = String(index + 1).padStart(digits);
      const character = index + 1 === details.length ? "┗" : "┃";

      return `${style("dim", level)}:${gutter(character)} ${style("dim", `[${count}]`)} ${line}`;
    }),
  ].join("\n");
};

/**
 * `index` counts the causes of one error, so each deeper cause moves four spaces further to the
 * right.
 */
const linesOfCause = (cause: unknown, index: number) =>
  ["Cause:", ...linesOf(cause)].map((line) => `${"    ".repeat(index)}${line}`);

/**
 * Longest first, because the first unit that fits is taken.
 */
const units = [
  ["d", 86_400_000],
  ["h", 3_600_000],
  ["m", 60_000],
  ["s", 1_000],
] as const;

const formatElapsed = (milliseconds: number) => {
  // 90,000 ms reach "m" before "s" is tried, and 1.5 is rounded to "+2m". Below a second no unit
  // fits, and 5 gives "+5ms".
  const [unit, length] = units.find(([, unitLength]) => milliseconds >= unitLength) ?? ["ms", 1];

  return `+${Math.round(milliseconds / length)}${unit}`;
};
