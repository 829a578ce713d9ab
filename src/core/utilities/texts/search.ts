import type { SingleOrMany } from "#core/utilities/values/types.ts";

/** Where a word of the search text stands in the lines that were searched. */
export type SearchMatch = {
  readonly lineIndex: number;
  /** Counts the matches of one line, `index` those of all. */
  readonly entryIndex: number;
  readonly matchedValue: string;
  readonly matchedIndex: number;
  readonly index: number;
};

export type FuzzyMatch = {
  readonly output: readonly string[];
  readonly result: readonly SearchMatch[];
  readonly matchedWordsUniq: readonly string[];
};

type MatchOptions = { readonly strict?: boolean; readonly matchCase?: boolean };

/**
 * Finds the words of a search text, wherever they stand. Nothing is found when none of them occurs,
 * or when `strict` and one of them does not.
 *
 *     fuzzyMatch("Pod nginx-1", "NGINX 1", { strict: true })
 */
export const fuzzyMatch = (
  lines: SingleOrMany<string>,
  searchText: string,
  { strict = false, matchCase = false }: MatchOptions = {},
): FuzzyMatch | undefined => {
  const output = typeof lines === "string" ? [lines] : lines;

  if (strict && !containsWordsOf(searchText, matchCase)(output)) {
    return undefined;
  }

  const normalize = normalizeFor(matchCase);
  // The longest first: "1" would take the start of "10".
  const words = wordsOf(normalize(searchText)).toSorted((a, b) => b.length - a.length);
  const pattern = new RegExp(words.join("|"), matchCase ? "gu" : "giu");

  const result = output
    .flatMap((line, lineIndex) =>
      Array.from(line.matchAll(pattern), (match, entryIndex) => ({
        lineIndex,
        entryIndex,
        matchedValue: match[0],
        matchedIndex: match.index,
      })),
    )
    .map((match, index) => ({ ...match, index }));

  return result.length === 0
    ? undefined
    : {
        output,
        result,
        matchedWordsUniq: [...new Set(result.map((match) => normalize(match.matchedValue)))],
      };
};

/**
 * What a user has typed as a regular expression, if it is one. Letters of any script count as letters, unless he
 * writes what is allowed only without that, such as a brace by itself or "\\-".
 */
export const toRegExp = (expression: string, flags = ""): RegExp | undefined => {
  for (const allFlags of [`${flags}u`, flags]) {
    try {
      return new RegExp(expression, allFlags);
    } catch {
      // The next is more patient, or it is not finished yet.
    }
  }

  return undefined;
};

/** Gives texts of an item by which it is found. */
export type SearchFilter<Item> = (item: Item) => SingleOrMany<string | number | Missing>;

type Missing = null | undefined | false;

export type Search<Item> = {
  readonly searchFilters?: readonly SearchFilter<Item>[];
  readonly items: readonly Item[];
  readonly searchText: string;
  readonly regExpEnabled?: boolean;
  readonly strictCase?: boolean;
};

/** Tells of each item whether `applySearchFilter` would keep it. */
export const getSearchTest = <Item>({
  searchFilters = [],
  searchText,
  regExpEnabled = false,
  strictCase = false,
}: Omit<Search<Item>, "items">): ((item: Item) => boolean) => {
  const isFound = regExpEnabled ? matches(searchText) : containsSearched(searchText, strictCase);

  return (item) => {
    const texts: string[] = [];

    // Is called for thousands of items at each key.
    for (const filter of searchFilters) {
      const found = filter(item);

      for (const text of Array.isArray(found) ? found : [found]) {
        if (text) {
          texts.push(String(text));
        }
      }
    }

    return isFound(texts);
  };
};

/**
 * The items of which all words of the search text are found, or a match of it as a regular
 * expression. Who types "db-0" means that name, and nothing with "db" here and "0" there:
 *
 *     applySearchFilter({ items: pods, searchFilters: [(pod) => pod.name], searchText: "web 10" })
 */
export const applySearchFilter = <Item>({ items, ...search }: Search<Item>): readonly Item[] =>
  search.searchText === "" ? items : items.filter(getSearchTest(search));

// What follows is made once for a search, and asked for each of its items.

type Test = (texts: readonly string[]) => boolean;

const containsWordsOf = (searchText: string, matchCase: boolean): Test => {
  const normalize = normalizeFor(matchCase);
  const words = wordsOf(normalize(searchText));

  return (texts) => {
    const text = normalize(texts.join("\n"));

    return texts.length > 0 && words.every((word) => text.includes(word));
  };
};

/** Has a hyphen, dot or slash inside, as names do. */
const isName = (word: string) => /[^-./][-./]+[^-./]/.test(word);

const containsSearched = (searchText: string, matchCase: boolean): Test => {
  const containsWords = containsWordsOf(searchText, matchCase);
  const normalize = normalizeFor(matchCase);
  const names = normalize(searchText).split(/\s+/).filter(isName);

  return (texts) =>
    containsWords(texts) &&
    names.every((name) => texts.some((text) => normalize(text).includes(name)));
};

const matches = (expression: string): Test => {
  const pattern = toRegExp(expression, "i");

  return (texts) => pattern !== undefined && texts.some((text) => pattern.test(text));
};

const wordsOf = (text: string) => text.match(/[\p{L}\p{Nd}]+/gu) ?? [];

const normalizeFor = (matchCase: boolean) => (text: string) =>
  matchCase ? text : text.toLowerCase();
