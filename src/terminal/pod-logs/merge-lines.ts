import type { LogLine } from "./contracts.ts";

const fractionOf = ({ timestamp }: LogLine) => /\.(\d+)/.exec(timestamp.text)?.[1] ?? "";

const isBefore = (one: LogLine, other: LogLine): boolean => {
  const difference = one.timestamp.milliseconds - other.timestamp.milliseconds;

  return difference === 0 ? fractionOf(one) < fractionOf(other) : difference < 0;
};

/** Whether one of two lines of a container comes after the other. */
export const isAfter = (one: LogLine, other: LogLine): boolean =>
  isBefore(other, one) || (!isBefore(one, other) && one.ordinal > other.ordinal);

/** Puts lines of other containers, or later ones, among those that are there. What one has written keeps its order. */
export const mergeLines = (
  existing: readonly LogLine[],
  added: readonly LogLine[],
): readonly LogLine[] => {
  const [first] = added;

  if (!first) {
    return existing;
  }

  let start = existing.length;

  while (start > 0 && isBefore(first, existing[start - 1] as LogLine)) {
    start -= 1;
  }

  if (start === existing.length) {
    return existing.concat(added);
  }

  const merged = existing.slice(0, start);
  let next = 0;

  for (const line of existing.slice(start)) {
    for (; next < added.length && isBefore(added[next] as LogLine, line); next += 1) {
      merged.push(added[next] as LogLine);
    }

    merged.push(line);
  }

  return merged.concat(added.slice(next));
};

/** Puts what a container has written in the place of what was known of that time. */
export const replaceLines = (
  existing: readonly LogLine[],
  history: readonly LogLine[],
): readonly LogLine[] => {
  const first = history[0];
  const last = history.at(-1);

  if (!first || !last) {
    return existing;
  }

  const isReplaced = (line: LogLine) =>
    line.podName === first.podName &&
    line.containerName === first.containerName &&
    !isBefore(line, first) &&
    !isAfter(line, last);

  return mergeLines(
    existing.filter((line) => !isReplaced(line)),
    history,
  );
};

/** The newest lines, as many as fit. */
export const keepNewest = (
  lines: readonly LogLine[],
  { mostLines, mostCharacters }: { readonly mostLines: number; readonly mostCharacters: number },
): readonly LogLine[] => {
  let characters = 0;
  let start = lines.length;

  while (start > 0 && lines.length - start < mostLines && characters < mostCharacters) {
    start -= 1;
    characters += (lines[start] as LogLine).content.length;
  }

  return start === 0 ? lines : lines.slice(start);
};
