/*
 * Finds elements by their `data-<name>-test` attributes and wraps each hit, so that further
 * searches, user actions and attribute reads can be chained on it. `discoverFor` asks its source
 * function again at every search, which lets a discover object be made before anything is
 * rendered. A single hit passes through `toDiscovered`, several through `toAllDiscovered`, and
 * both take `map` and `flatMap` from `listElements`. A missing element travels along as undefined
 * and makes its wrapper throw only when something is done with it.
 */
import { utils } from "vitest/browser";
import { getUserInput } from "./user-input.ts";

/** Where to look: an element, or what a rendering gave. */
type Source = Element | { readonly baseElement: Element } | null | undefined;

export type Discover = {
  /** The one element with the attribute `data-<name>-test`, of this value if one is given. */
  readonly getSingleElement: (
    name: string,
    value?: string,
  ) => DiscoveredElement & { readonly discovered: HTMLElement };
  /** The same for an element that may be missing. */
  readonly querySingleElement: (name: string, value?: string) => DiscoveredElement;
  readonly queryAllElements: (name: string, value?: string) => DiscoveredElements;
};

type DiscoveredElement = Discover &
  ReturnType<typeof getUserInput> & {
    readonly discovered: HTMLElement | undefined;
    /**
     * Read once, when the wrapper is made, and undefined if the element is missing. `getAttribute`
     * reads at the time of its call instead, and throws for a missing element.
     */
    readonly attributeValue: string | null | undefined;
    /** The value of another attribute `data-<name>-test`. */
    readonly getAttribute: (name: string) => string | null;
  } & Listed;

/** Elements are gone through alike, whether it is one or many. In there, each has to exist. */
type Listed = {
  readonly map: <Outcome>(toOutcome: (element: DiscoveredElement) => Outcome) => Outcome[];
  readonly flatMap: <Outcome>(
    toOutcome: (element: DiscoveredElement) => Outcome | readonly Outcome[],
  ) => Outcome[];
};

type DiscoveredElements = Listed & {
  readonly discovered: readonly HTMLElement[];
  readonly attributeValues: readonly (string | null)[];
  readonly getAttributes: (name: string) => readonly (string | null)[];
  readonly filter: (isWanted: (element: DiscoveredElement) => boolean) => DiscoveredElements;
};

const getValue = (element: Element, name: string) => element.getAttribute(`data-${name}-test`);

/**
 * Name "select" with value "a" gives `[data-select-test="a"]`, without a value
 * `[data-select-test]`. Only the form without a value is used for searching, the other appears in
 * messages.
 */
const toSelector = (name: string, value: string | undefined) =>
  `[data-${name}-test${value === undefined ? "" : `="${value}"`}]`;

/**
 * The infinite length keeps long markup from being cut off, and without highlighting no colour
 * codes get into the message.
 */
const withMarkup = (failure: string, element: Element) =>
  `${failure}\n\nHTML is:\n\n${utils.prettyDOM(element, Number.POSITIVE_INFINITY, { highlight: false })}`;

/**
 * Finds elements by the attributes that components carry for tests, and acts on them as a user would:
 *
 *     const discover = discoverFor(() => rendered);
 *     await discover.getSingleElement("cluster", "some-cluster-id").click();
 */
export const discoverFor = (getSource: () => Source): Discover => {
  // Runs at each search, so a rendering that was replaced in between is picked up. The attempt
  // begins the message if there is nothing to search in yet.
  const getBase = (attempt: string) => {
    const source = getSource();

    if (!source) {
      throw new Error(`${attempt} from element that does not exist`);
    }

    const base = source instanceof Element ? source : source.baseElement;

    if (!(base instanceof Element)) {
      throw new Error("Unknown discovery source");
    }

    return base;
  };

  // Values are compared here and not in the selector, so quotes or backslashes in a value need no
  // escaping. The base itself is not among the results, as `querySelectorAll` gives descendants
  // only.
  const findBelow = (base: Element, name: string, value: string | undefined) =>
    Array.from(base.querySelectorAll<HTMLElement>(toSelector(name, undefined))).filter(
      (element) => value === undefined || getValue(element, name) === value,
    );

  // Counts the base as a candidate too, so an element that was already discovered can be found
  // again from its own wrapper. More than one match throws, none gives undefined, and the base is
  // handed back for the caller's error message.
  const findSingle = (name: string, value: string | undefined) => {
    const selector = toSelector(name, value);
    const base = getBase(`Tried to discover element using ${selector}`);
    const ownValue = getValue(base, name);
    const isMatch = ownValue !== null && (value === undefined || ownValue === value);
    const [found, ...others] = [
      ...(isMatch ? [base as HTMLElement] : []),
      ...findBelow(base, name, value),
    ];

    if (others.length > 0) {
      throw new Error(
        withMarkup(`Tried to discover single "${selector}", but found multiple matches.`, base),
      );
    }

    return { base, found };
  };

  return {
    querySingleElement: (name, value) => toDiscovered(findSingle(name, value).found, name),

    getSingleElement: (name, value) => {
      const { base, found } = findSingle(name, value);

      if (found) {
        return { ...toDiscovered(found, name), discovered: found };
      }

      const failure = `Couldn't find HTML-element with attribute "data-${name}-test"`;

      if (value === undefined) {
        throw new Error(withMarkup(failure, base));
      }

      // Searches again by name alone, so that the message can show which values would have matched
      // below the base.
      const present = findBelow(base, name, undefined)
        .map((element) => ` - "${getValue(element, name)}"`)
        .join("\n");

      throw new Error(
        withMarkup(
          `${failure} with value "${value}".\n\nPresent values are:\n\n${present || "NO VALUES FOUND"}`,
          base,
        ),
      );
    },

    queryAllElements: (name, value) => {
      const base = getBase(`Tried to query all elements using ${toSelector(name, value)}`);

      return toAllDiscovered(findBelow(base, name, value), name);
    },
  };
};

const toDiscovered = (element: HTMLElement | undefined, name: string): DiscoveredElement => {
  // The attempt completes the message: "click element" gives "Tried to click element that does not
  // exist".
  const getExisting = (attempt: string) => {
    if (!element) {
      throw new Error(`Tried to ${attempt} that does not exist`);
    }

    return element;
  };

  // Nothing here touches a missing element yet, because nested searches and user input get theirs
  // through a callback when they are used. That is what lets `querySingleElement` return a wrapper
  // for nothing.
  return {
    ...discoverFor(() => getExisting("do nested discover using source")),
    ...getUserInput((action) => getExisting(`${action} element`)),
    ...listElements([element], name),
    discovered: element,
    attributeValue: element && getValue(element, name),
    getAttribute: (other) => getValue(getExisting(`get attribute ${other} from element`), other),
  };
};

/**
 * Wrappers are made only when `map` or `flatMap` runs. `toDiscovered` calls this function and is
 * called by it, so building them at once would never end.
 */
const listElements = (elements: readonly (HTMLElement | undefined)[], name: string): Listed => {
  const getListed = (element: HTMLElement | undefined): DiscoveredElement => ({
    ...toDiscovered(element, name),
    // Replaces the plain property that was spread in above. For a missing element the callback
    // still runs once, and throws as soon as it reads `discovered`.
    get discovered() {
      if (!element) {
        throw new Error(
          `Tried to discover an element with attribute data-${name}-test but not found`,
        );
      }

      return element;
    },
  });

  return {
    map: (toOutcome) => elements.map((element) => toOutcome(getListed(element))),
    flatMap: (toOutcome) => elements.flatMap((element) => toOutcome(getListed(element))),
  };
};

const toAllDiscovered = (elements: readonly HTMLElement[], name: string): DiscoveredElements => {
  const getAttributes = (other: string) => elements.map((element) => getValue(element, other));

  return {
    ...listElements(elements, name),
    discovered: elements,
    attributeValues: getAttributes(name),
    getAttributes,
    // Gives a new group over the kept elements, with its own `attributeValues`, and leaves this
    // one as it was.
    filter: (isWanted) =>
      toAllDiscovered(
        elements.filter((element) => isWanted(toDiscovered(element, name))),
        name,
      ),
  };
};
