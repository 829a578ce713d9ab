/*
 * Checks how text becomes lines, and how lists of lines are merged, shortened, searched and
 * compared. Most tests let parse make the lines from raw text with timestamps, so that instants
 * and ordinals come from the real parser. Their contents then show the order.
 */
import { expect, it } from "vitest";
import { getListChange } from "./changes.ts";
import type { LogLine } from "./contracts.ts";
import { createLogLineIdentifier, findLogLineIndexByIdentifier } from "./line-identifiers.ts";
import { keepNewest, mergeLines } from "./merge-lines.ts";
import { createLineParser } from "./parse-lines.ts";

const parse = (podName: string, ...pieces: readonly string[]) => {
  const parser = createLineParser({ podName, containerName: "web" });

  // The pieces go in before end is called, which hands out a last line that has no line break.
  return [...pieces.flatMap(parser.push), ...parser.end()];
};

const contentsOf = (lines: readonly LogLine[]) => lines.map(({ content }) => content);

it("lets a line end that has no end of its own", () => {
  // These are 3,200,000 characters. Sixteen pieces make 1,024,000, which rounds to 10, and three
  // such lines leave two pieces, 128,000, which rounds to 1.
  const endless = Array.from({ length: 50 }, () => "x".repeat(64_000));
  const lines = parse("a", "2026-03-01T10:00:00Z ", ...endless, "\n", "2026-03-01T10:00:01Z next");

  expect(lines.map(({ content }) => Math.round(content.length / 100_000))).toEqual([
    10, 10, 10, 1, 0,
  ]);
  expect(lines.at(-1)?.content).toBe("next");
});

it("makes the same lines of a log, wherever its pieces end", () => {
  const log = [
    "2026-03-01T10:00:00.000000001Z one \x1b[31mred\x1b[0m",
    "2026-03-01T10:00:00.000000001Z ",
    "2026-03-01T12:00:01.57+02:00 zwei Wörter\r",
    "2026-03-01T10:00:02Z last",
    "unable to retrieve container logs",
  ].join("\n");
  const whole = parse("a", log);

  expect(contentsOf(whole)).toEqual([
    "one \x1b[31mred\x1b[0m",
    "",
    "zwei Wörter",
    "last",
    "unable to retrieve container logs",
  ]);
  // The second line shares the instant of the first. The last has no time of its own and takes
  // that of the line before, hence its ordinal 1.
  expect(whole.map(({ ordinal }) => ordinal)).toEqual([0, 1, 0, 0, 1]);
  expect(whole.map(({ timestamp }) => timestamp.milliseconds - Date.UTC(2026, 2, 1, 10))).toEqual([
    0, 0, 1570, 2000, 2000,
  ]);

  for (let length = 1; length < 40; length += 1) {
    // Unlike a dot, [^] also matches line breaks, so no character is lost. Short pieces end within
    // times, colour codes and between \r and \n.
    const pieces = log.match(new RegExp(`[^]{1,${length}}`, "g")) ?? [];
    expect(parse("a", ...pieces)).toEqual(whole);
  }
});

it("puts the lines of several containers in the order of their times", () => {
  // All four fall into the same millisecond, and only the further digits order them. Of a2 and b2,
  // which are equal, the one already in the list stays first.
  const one = parse("a", "2026-03-01T10:00:00.1000Z a1\n2026-03-01T10:00:00.1002Z a2\n");
  const other = parse("b", "2026-03-01T10:00:00.1001Z b1\n2026-03-01T10:00:00.1002Z b2\n");
  const history = parse("b", "2026-02-01T10:00:00Z b0\n");

  expect(contentsOf(mergeLines(mergeLines(one, other), history))).toEqual([
    "b0",
    "a1",
    "b1",
    "a2",
    "b2",
  ]);
});

it("keeps what a container has written in its order, even where its times are not", () => {
  const lines = parse("a", "2026-03-01T10:00:02Z first\n2026-03-01T10:00:01Z second\n");
  const other = parse("b", "2026-03-01T10:00:01.5Z other\n");

  // The other line is left out because no place suits it: its time lies between two that run
  // backwards.
  expect(contentsOf(mergeLines(lines, other)).filter((each) => each !== "other")).toEqual([
    "first",
    "second",
  ]);
  expect(contentsOf(mergeLines(other, lines)).filter((each) => each !== "other")).toEqual([
    "first",
    "second",
  ]);
});

it("keeps the newest lines, as many as fit", () => {
  const lines = parse(
    "a",
    ["11", "22", "33"].map((text) => `2026-03-01T10:00:00Z ${text}\n`).join(""),
  );

  expect(contentsOf(keepNewest(lines, { mostLines: 2, mostCharacters: 100 }))).toEqual([
    "22",
    "33",
  ]);
  // The newest line stays even if it alone exceeds the characters.
  expect(contentsOf(keepNewest(lines, { mostLines: 9, mostCharacters: 1 }))).toEqual(["33"]);
  // The same array comes back, so that createItemValues sees at once that nothing has changed.
  expect(keepNewest(lines, { mostLines: 9, mostCharacters: 100 })).toBe(lines);
});

it("finds lines again that share an instant", () => {
  const lines = ["a", "b"].flatMap((pod) =>
    parse(pod, "2026-03-01T10:00:00Z 1\n2026-03-01T10:00:00Z 2\n"),
  );

  expect(
    lines.map((line) => findLogLineIndexByIdentifier(lines, createLogLineIdentifier(line))),
  ).toEqual([0, 1, 2, 3]);
  // The first line of pod b has the same time and ordinal, and only the pod's name keeps it from
  // being taken for the lost one.
  expect(
    findLogLineIndexByIdentifier(lines.slice(1), createLogLineIdentifier(lines[0] as LogLine)),
  ).toBe(-1);
});

// Items are dropped at the start only. After 9 is put between 1 and 2, just the 1 counts as
// unchanged, and createItemValues computes the rest again.
it.each([
  [[1, 2, 3], [1, 2, 3, 4], { dropped: 0, unchanged: 3 }],
  [[1, 2, 3], [2, 3, 4], { dropped: 1, unchanged: 2 }],
  [[1, 2, 3], [1, 9, 2, 3], { dropped: 0, unchanged: 1 }],
  [[1, 2, 3], [3, 9], { dropped: 2, unchanged: 1 }],
  [[1, 2], [8, 9], { dropped: 2, unchanged: 0 }],
  [[], [1], { dropped: 0, unchanged: 0 }],
])("knows what is left of %j in %j", (previous, current, change) => {
  expect(getListChange(previous, current)).toEqual(change);
});
