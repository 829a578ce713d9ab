/*
 * Holds what narrows and orders the marketplace's listings, with the pure functions that compare
 * and match them. The injectable keeps the flags, licenses and sort key as observables and borrows
 * the search text from the search module, so a reset has to clear that as well. Its setters change
 * the state first and report to telemetry afterwards, so the reported value is the new one.
 */
import { computed, observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { toggle } from "#core/utilities/reactive/observable-set.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { publicExtensionSearchTextInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

export const browseViewOrigin = "browse-public-extensions";

export const sortKeys = ["downloads", "name", "date"] as const;
export type SortKey = (typeof sortKeys)[number];

/**
 * The Record type demands a label for each sort key, so a key added above fails type checking
 * until it has one here and a comparator below.
 */
export const sortLabels: Readonly<Record<SortKey, string>> = {
  downloads: "Most downloads",
  name: "Name",
  date: "Latest release",
};

export const comparators: Readonly<Record<SortKey, (one: Listing, other: Listing) => number>> = {
  // More popular comes first, and equal popularity falls back to the name: 50 against 80 gives 30,
  // which puts the 80 ahead.
  downloads: (one, other) =>
    other.popularity - one.popularity || one.name.localeCompare(other.name),
  name: (one, other) => one.name.localeCompare(other.name),
  // Later dates come first, compared as text. A missing date counts as "", which puts it last.
  date: (one, other) => (other.date ?? "").localeCompare(one.date ?? ""),
};

/** Whether each word is somewhere in what a card shows, or among the keywords. */
export const matchesText = (
  { name, description = "", publisher = "", keywords }: Listing,
  text: string,
): boolean => {
  // Words contain no whitespace, so the line breaks keep a word from matching across the end of
  // one field and the start of the next. Empty text splits into one empty word, which matches any
  // listing.
  const shown = [name, description, publisher, ...keywords].join("\n").toLowerCase();

  return text
    .toLowerCase()
    .split(/\s+/)
    .every((word) => shown.includes(word));
};

/** The filters and the order of the marketplace, in all its views. */
export const publicExtensionFiltersInjectable = make("public-extension-filters", (di) => {
  const searchText = di.inject(publicExtensionSearchTextInjectable);
  const tell = di.inject(tellOfMarketplaceInjectable);
  const sortBy = observable.box<SortKey>("downloads");
  const licenses = observable.set<string>();
  const flags = observable({
    installableOnly: false,
    installedOnly: false,
    updatesOnly: false,
    byOstrelOnly: false,
  });

  const tellOfFilter = (filter: string, active: boolean, further = {}) =>
    tell("filter", true, { filter, active, ...further, uiOrigin: browseViewOrigin });

  const getToggle = (flag: keyof typeof flags, filter: string) => () => {
    runInAction(() => {
      flags[flag] = !flags[flag];
    });
    tellOfFilter(filter, flags[flag]);
  };

  // The sort key doesn't count as narrowing, and a reset leaves it alone.
  const isNarrowed = computed(
    () =>
      Object.values(flags).includes(true) ||
      licenses.size > 0 ||
      searchText.text.get().trim() !== "",
  );

  return {
    flags,
    licenses,
    sortBy,
    isNarrowed,
    setSortBy: (key: SortKey): void => {
      runInAction(() => sortBy.set(key));
      tell("sort", true, { sortBy: key, uiOrigin: browseViewOrigin });
    },
    toggleInstallableOnly: getToggle("installableOnly", "installable"),
    toggleInstalledOnly: getToggle("installedOnly", "installed"),
    toggleUpdatesOnly: getToggle("updatesOnly", "updates"),
    toggleByOstrelOnly: getToggle("byOstrelOnly", "by-ostrel"),
    toggleLicense: (license: string): void => {
      toggle(licenses, license);
      tellOfFilter("license", licenses.has(license), { license });
    },
    reset: (): void => {
      // One action covers all three changes, so observers never see a half-cleared state.
      runInAction(() => {
        Object.assign(flags, {
          installableOnly: false,
          installedOnly: false,
          updatesOnly: false,
          byOstrelOnly: false,
        });
        licenses.clear();
        searchText.clear();
      });
      tellOfFilter("all", true);
    },
  };
});
