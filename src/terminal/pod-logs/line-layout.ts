/**
 * The height of a line that is not wrapped, in pixels. Browsers round it to 1/64 pixel: what they would round
 * away adds up in a line that is wrapped a thousand times.
 */
export const lineHeight = 17.5;

/** Where the lines of a list stand, one below the other. */
export type LineLayout = {
  readonly count: number;
  readonly totalHeight: number;
  readonly getTop: (index: number) => number;
  /** The line at a height. */
  readonly findIndex: (offset: number) => number;
};

export const getLogHeight = (width: number, charactersPerLine: number): number =>
  Math.max(1, charactersPerLine < 1 ? width : Math.ceil(width / charactersPerLine)) * lineHeight;

export const createEvenLayout = (count: number): LineLayout => ({
  count,
  totalHeight: count * lineHeight,
  getTop: (index) => index * lineHeight,
  findIndex: (offset) => clamp(Math.floor(offset / lineHeight), count),
});

export const createLayout = (heights: readonly number[]): LineLayout => {
  const bottoms = new Float64Array(heights.length);
  let totalHeight = 0;

  for (const [index, height] of heights.entries()) {
    totalHeight += height;
    bottoms[index] = totalHeight;
  }

  return {
    count: heights.length,
    totalHeight,
    getTop: (index) => (index === 0 ? 0 : (bottoms[index - 1] ?? totalHeight)),
    findIndex: (offset) => {
      let start = 0;
      let end = heights.length;

      while (start < end) {
        const middle = (start + end) >> 1;

        if ((bottoms[middle] as number) <= offset) {
          start = middle + 1;
        } else {
          end = middle;
        }
      }

      return clamp(start, heights.length);
    },
  };
};

const clamp = (index: number, count: number) => Math.max(0, Math.min(index, count - 1));
