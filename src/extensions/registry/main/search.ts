/*
 * Searches the registry and turns what it finds into listings. A query becomes a search text, the
 * first page tells the total, and the remaining pages are fetched together and merged by name.
 * Failures come back as an error result.
 */
import { implement } from "#core/shared-functions/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { toFilledText } from "#core/utilities/values/filled-text.ts";
import {
  isPackageName,
  type Listing,
  type ListingQuery,
  searchListingsInjectable,
  toRepositoryAddress,
  toWebAddress,
} from "../contracts.ts";
import { requestFromRegistryInjectable } from "./client.ts";

const pageSize = 250;
/** The registry itself tells no more. */
const mostListings = 5_000;

const toText = (query: ListingQuery) => {
  if ("keywords" in query) {
    return `keywords:${query.keywords.join(",")}`;
  }

  return "scope" in query ? `scope:${query.scope.replace("@", "")}` : query.name;
};

/**
 * Gives one listing or none, so that `flatMap` drops what lacks a usable name or version. `Object`
 * lets absent parts be read as undefined instead of throwing.
 */
const toListing = (found: unknown): readonly Listing[] => {
  const { package: manifest, downloads } = Object(found);
  const { name, version, description, license, date, publisher, keywords, links } =
    Object(manifest);
  return toFilledText(name) && toFilledText(version) && isPackageName(name)
    ? [
        {
          name,
          version,
          description: toFilledText(description),
          publisher: toFilledText(Object(publisher).username),
          publisherEmail: toFilledText(Object(publisher).email),
          license: toFilledText(license),
          date: toFilledText(date),
          keywords: Array.isArray(keywords) ? keywords.map(String) : [],
          popularity: Number(Object(downloads).monthly) || 0,
          links: {
            npm: toWebAddress(Object(links).npm),
            homepage: toWebAddress(Object(links).homepage),
            repository: toRepositoryAddress(Object(links).repository),
          },
        },
      ]
    : [];
};

export const searchListingsImplementation = implement(
  searchListingsInjectable,
  (di) => async (query) => {
    // Without this, the search text would be `keywords:` with no word after it.
    if ("keywords" in query && query.keywords.length === 0) {
      return result.ok([]);
    }

    const request = di.inject(requestFromRegistryInjectable);
    const text = encodeURIComponent(toText(query));
    // A search by name ends after one short page.
    const size = "name" in query ? 20 : pageSize;

    const fetchPage = async (from: number) => {
      const response = await request(`/-/v1/search?text=${text}&size=${size}&from=${from}`);
      const { objects, total } = Object(await response.json());

      return {
        listings: Array.isArray(objects) ? objects.flatMap(toListing) : [],
        total: Number(total) || 0,
      };
    };

    try {
      // Has to come back alone, since its total decides how many pages follow.
      const first = await fetchPage(0);
      const end = "name" in query ? size : Math.min(first.total, mostListings);
      // A total of 600 needs 3 pages of 250, so two more are asked for, from 250 and from 500. A
      // total of 0 gives a length of -1, which `Array.from` takes as 0. For a name, `end` equals
      // `size` and nothing follows.
      const others = Array.from({ length: Math.ceil(end / size) - 1 }, (_, index) =>
        fetchPage((index + 1) * size),
      );
      // One failed page fails the whole search. The client's limit still holds for these requests.
      const pages = [first, ...(await Promise.all(others))];
      // Pages that are fetched separately can overlap. A name found twice keeps its first place
      // but takes the later listing.
      const byName = new Map(
        pages.flatMap(({ listings }) => listings.map((listing) => [listing.name, listing])),
      );

      return result.ok([...byName.values()]);
    } catch (error) {
      return result.error(formatUnknownError(error));
    }
  },
);
