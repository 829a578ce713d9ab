/*
 * Pins down the exact text that console and files show for the same kinds of entries. Helpers
 * build entries with one fixed time and errors with a fixed stack, so whole lines can be compared.
 * The tables cover each format alone; the last two tests put one entry through both, for errors
 * with several reasons and for control characters.
 */
import { stripVTControlCharacters } from "node:util";
import { describe, expect, it } from "vitest";
import type { LogEntry, LogLevel } from "#core/logging/contracts.ts";
import { formatForConsole } from "./console-format.ts";
import { formatForFile } from "./file-format.ts";

/**
 * Months count from 0, so 11 is December and the files begin with "2026-12-21T19:40".
 */
const time = Date.UTC(2026, 11, 21, 19, 40);

const entryOf = (level: LogLevel, message: string, ...data: readonly unknown[]): LogEntry => ({
  level,
  message,
  data,
  time,
});

/**
 * A real stack would hold paths and line numbers of the machine that runs the test. Fields are
 * assigned last, so a test can replace the stack too.
 */
const errorOf = (message: string, fields: object = {}) =>
  Object.assign(
    new Error(message),
    { stack: `Error: ${message}\n    at work (file.ts:1:1)` },
    fields,
  );

/**
 * Two errors deep, with a plain object as the innermost cause. The request and the response carry
 * "secret", and the expected texts below have neither.
 */
const failure = errorOf("no kubeconfig", {
  code: "ENOENT",
  request: { headers: { authorization: "Bearer secret" } },
  cause: errorOf("no file", { cause: { reason: "gone", response: { body: "secret" } } }),
});

describe("console", () => {
  it.each<[LogEntry, readonly string[]]>([
    [entryOf("info", "[TRAY]: Shown"), ["info:  ▪ [TRAY]: Shown +5ms"]],
    [
      entryOf("error", "[TRAY]: Failed", { clusterId: "a" }),
      ["error: ┏ [TRAY]: Failed +5ms", "error: ┗ [1] { clusterId: 'a' }"],
    ],
    [
      entryOf("error", "[CLUSTER]: Failed", failure),
      [
        "error: ┏ [CLUSTER]: Failed +5ms",
        "error: ┃ [1] Error: no kubeconfig",
        "error: ┃ [2]     at work (file.ts:1:1)",
        "error: ┃ [3] { code: 'ENOENT' }",
        "error: ┃ [4] Cause:",
        "error: ┃ [5] 'Error: no file\\n    at work (file.ts:1:1)'",
        "error: ┃ [6]     Cause:",
        "error: ┗ [7]     { reason: 'gone' }",
      ],
    ],
  ])("shows %o", (entry, lines) => {
    // Colors are stripped, so the rows check text and alignment alone. The 5 is the elapsed time
    // behind "+5ms".
    expect(stripVTControlCharacters(formatForConsole(entry, 5)).split("\n")).toEqual(lines);
  });

  it("aligns the numbers of many details", () => {
    // Ten lines are the fewest that need two digits, so the ninth must be padded.
    const error = errorOf("", { stack: Array(10).fill("line").join("\n") });
    const lines = stripVTControlCharacters(formatForConsole(entryOf("warn", "", error), 0));

    expect(lines).toContain("┃ [ 9] line");
    expect(lines).toContain("┗ [10] line");
  });
});

describe("files", () => {
  it.each<[LogEntry, string]>([
    [entryOf("info", "[TRAY]: Shown"), "info: \t[TRAY]: Shown"],
    [
      entryOf("warn", "[TRAY]: %s of %d shown", "one", 2, {
        clusterId: "a",
        nested: { list: [1] },
      }),
      "warn: \t[TRAY]: one of 2 shown { clusterId: 'a', nested: { list: [ 1 ] } }",
    ],
    [entryOf("debug", "[TRAY]: Port", 80), "debug: \t[TRAY]: Port 80"],
    [
      entryOf("warn", "[TRAY]: Slow", { error: errorOf("late", { request: "secret" }) }),
      "warn: \t[TRAY]: Slow { error: { name: 'Error', message: 'late', stack: 'Error: late\\n    at work (file.ts:1:1)' } }",
    ],
    [
      entryOf("error", "[CLUSTER]: Failed", failure),
      `error: \t[CLUSTER]: Failed { code: 'ENOENT', error: "Error: no kubeconfig\\n    at work (file.ts:1:1)\\nCause: Error: no file\\n    at work (file.ts:1:1)\\nCause: { reason: 'gone' }" }`,
    ],
  ])("hold %o", (entry, line) => {
    // The rows leave out the time, which is the same for all of them.
    expect(formatForFile(entry)).toBe(`2026-12-21T19:40:00.000Z ${line}`);
  });
});

it("tell why a host could not be reached at any of its addresses", () => {
  // The two errors stand for one refusal per address. Their `AggregateError` is itself a cause, so
  // `causesOf` must go through `cause` and then `errors` to reach them.
  const refusals = ["::1", "127.0.0.1"].map((address) => errorOf(`refused by ${address}`));
  const entry = entryOf("error", "", errorOf("", { cause: new AggregateError(refusals) }));

  for (const text of [formatForConsole(entry, 0), formatForFile(entry)]) {
    // The `s` flag lets the dot cross line breaks, as the console shows the errors on separate
    // lines.
    expect(text).toMatch(/Error: refused by ::1.+Error: refused by 127\.0\.0\.1/s);
  }
});

it("let no text command the terminal that shows them", () => {
  // ESC, BEL and the single character \x9b must come out as visible escapes, while tab and CR LF
  // stay as they are.
  const answer = "no \x1b]52;c;cm0=\x07 \x9b2J pod\r\n\tthere";
  // The same text is given as message, as loose value, as stack and as cause, since these reach
  // the output by different ways.
  const entry = entryOf("error", answer, answer, errorOf(answer), errorOf("", { cause: answer }));

  for (const text of [formatForConsole(entry, 0), formatForFile(entry)]) {
    expect(text).toContain("no \\x1B]52;c;cm0=\\x07 \\x9B2J pod\r\n\tthere");
    // "]52" may follow the four visible characters of the escape, but never a raw ESC.
    expect(text).not.toMatch(/(?<!\\x1B)\]52/);
  }
});
