/** Puts lines in the place of those from `start` to before `end`. Both count from 0. */
export type LineEdit = {
  readonly start: number;
  readonly end: number;
  readonly lines: readonly string[];
};

/** More would take longer to compare than anybody waits. */
const mostComparisons = 4_000_000;

/** What turns one text into another, line by line, so that whoever is in a line that stays remains there. */
export const getLineEdits = (
  before: readonly string[],
  after: readonly string[],
): readonly LineEdit[] => {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  let common = 0;

  while (start < shorter && before[start] === after[start]) {
    start += 1;
  }

  while (common < shorter - start && before.at(-1 - common) === after.at(-1 - common)) {
    common += 1;
  }

  const old = before.slice(start, before.length - common);
  const now = after.slice(start, after.length - common);

  if (old.length === 0 && now.length === 0) {
    return [];
  }

  if (old.length * now.length > mostComparisons) {
    return [{ start, end: start + old.length, lines: now }];
  }

  // For the rest of both texts from each pair of lines on, how many lines they share.
  const width = now.length + 1;
  const shared = new Uint32Array((old.length + 1) * width);

  for (let i = old.length - 1; i >= 0; i -= 1) {
    for (let j = now.length - 1; j >= 0; j -= 1) {
      const at = i * width + j;
      shared[at] =
        old[i] === now[j]
          ? (shared[at + width + 1] ?? 0) + 1
          : Math.max(shared[at + width] ?? 0, shared[at + 1] ?? 0);
    }
  }

  const edits: LineEdit[] = [];
  let [i, j] = [0, 0];

  while (i < old.length || j < now.length) {
    const [fromOld, fromNow] = [i, j];

    while ((i < old.length || j < now.length) && (i === old.length || old[i] !== now[j])) {
      const at = i * width + j;

      if (
        j === now.length ||
        (i < old.length && (shared[at + width] ?? 0) >= (shared[at + 1] ?? 0))
      ) {
        i += 1;
      } else {
        j += 1;
      }
    }

    if (i > fromOld || j > fromNow) {
      edits.push({ start: start + fromOld, end: start + i, lines: now.slice(fromNow, j) });
    }

    while (i < old.length && old[i] === now[j]) {
      i += 1;
      j += 1;
    }
  }

  return edits;
};
