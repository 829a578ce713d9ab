/** How a list came from an earlier one, whose items are in it in the same order. */
type ListChange = {
  /** How many items are gone from the beginning. */
  readonly dropped: number;
  /** How many items follow that were there before, up to the first new one. */
  readonly unchanged: number;
};

/** Lets what is computed of each item of a long list be kept while the list grows. */
export const getListChange = (
  previous: readonly unknown[],
  current: readonly unknown[],
): ListChange => {
  const dropped = current.length === 0 ? -1 : previous.indexOf(current[0]);

  if (dropped === -1) {
    return { dropped: previous.length, unchanged: 0 };
  }

  // From the first new item on, all others have moved.
  let start = 0;
  let end = Math.min(previous.length - dropped, current.length);

  while (start < end) {
    const middle = (start + end) >> 1;

    if (current[middle] === previous[middle + dropped]) {
      start = middle + 1;
    } else {
      end = middle;
    }
  }

  return { dropped, unchanged: start };
};
