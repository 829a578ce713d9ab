import type { JsonApiDataList } from "./documents.ts";
import type { OnPiece } from "./read-answer.ts";

// What can be told of a page of a list while the rest is on its way.

/** What asks for the next page, as far as there is one. It stands before the items. */
export const readContinue = (beginning: string): string | undefined =>
  /^\{(?:"(?:kind|apiVersion)":"[^"]*",)*"metadata":\{[^{}]*"continue":"([^"\\]+)"/.exec(
    beginning,
  )?.[1];

/** How each item of a list begins. Those of custom resources name their kind first. */
const readOpening = (text: string) => /"items":\[(\{[^{}]*"metadata":\{)/.exec(text)?.[1];

/** Tells a page of a list that ends with the items which are there, once so many have come. */
export const createReaderOfFirstItems = (count: number, tell: (page: string) => void): OnPiece => {
  let opening: string | undefined;
  let begun = 0;
  /** Where a piece ends, an item may have begun in part. */
  let cutOff = "";

  return (piece, text) => {
    if (begun > count) {
      return;
    }

    const added = opening ? cutOff + piece : text;
    opening ??= readOpening(text);

    if (!opening) {
      return;
    }

    begun += added.split(opening).length - 1;
    cutOff = added.slice(1 - opening.length);

    if (begun > count) {
      tell(`${text.slice(0, text.lastIndexOf(`,${opening}`))}]}`);
    }
  };
};

/** Nothing where something within an item begins like one. Then the whole page has to be waited for. */
export const parseFirstItems = (page: string): JsonApiDataList | undefined => {
  try {
    return JSON.parse(page);
  } catch {
    return undefined;
  }
};
