/*
 * Covers the two ways of searching: `fuzzyMatch`, which reports where words stand, and
 * `applySearchFilter`, which keeps the items that contain them. The second is stricter about names
 * with inner hyphens, dots or slashes, which must occur whole within one text.
 */
import { describe, expect, it } from "vitest";
import { applySearchFilter, fuzzyMatch, type Search } from "./search.ts";

describe("fuzzyMatch", () => {
  it("tells where the words stand", () => {
    // `entryIndex` starts again with the second line, while `index` runs on to 2.
    expect(fuzzyMatch(["Pod nginx-1", "on node 1"], "NGINX 1", { strict: true })).toEqual({
      output: ["Pod nginx-1", "on node 1"],
      result: [
        { lineIndex: 0, entryIndex: 0, matchedValue: "nginx", matchedIndex: 4, index: 0 },
        { lineIndex: 0, entryIndex: 1, matchedValue: "1", matchedIndex: 10, index: 1 },
        { lineIndex: 1, entryIndex: 0, matchedValue: "1", matchedIndex: 8, index: 2 },
      ],
      matchedWordsUniq: ["nginx", "1"],
    });
  });

  // One word out of two is enough unless `strict` is set.
  it.each([
    ["nginx redis", {}, ["nginx"]],
    ["nginx redis", { strict: true }, undefined],
    ["NGINX", { matchCase: true }, undefined],
    ["Pod", { matchCase: true, strict: true }, ["Pod"]],
    ["redis", {}, undefined],
  ])("finds %j with %o as %o", (searchText, options, words) => {
    expect(fuzzyMatch("Pod nginx-1", searchText, options)?.matchedWordsUniq).toEqual(words);
  });

  it("finds words that contain each other", () => {
    // Were "1" tried before "10", it would match the start of "10", and "10" would never be
    // reported.
    const match = fuzzyMatch("job-1-10-x7k2p", "job-1-10", { strict: true });

    expect(match?.matchedWordsUniq).toEqual(["job", "1", "10"]);
  });
});

describe("applySearchFilter", () => {
  type Pod = { name: string; labels?: string[]; restarts?: number };

  const nginx = { name: "nginx-1", labels: ["app=Web", "größe=klein"] };
  const job = { name: "job-1-10-x7k2p", restarts: 7 };
  // An empty name is dropped before the test, so this item has no text at all and is kept only
  // when the search text is empty.
  const unnamed = { name: "" };

  const search = (given: Partial<Search<Pod>>) =>
    applySearchFilter<Pod>({
      searchFilters: [({ name }) => name, ({ labels }) => labels, ({ restarts }) => restarts],
      items: [nginx, job, unnamed],
      searchText: "",
      ...given,
    });

  // "Job-10" finds nothing although the job has both words, because "job-10" stands nowhere in one
  // piece; "10 JOB-1" succeeds since "job-1" does. "--" holds no word, so it keeps each item that
  // has a text. "x{|job\-1" is refused with the Unicode flag and works in the second try without
  // it, whereas "(" fails both times and selects nothing.
  it.each<[Partial<Search<Pod>>, Pod[]]>([
    [{ searchText: "" }, [nginx, job, unnamed]],
    [{ searchText: "1" }, [nginx, job]],
    [{ searchText: "web NGINX" }, [nginx]],
    [{ searchText: "GRÖßE" }, [nginx]],
    [{ searchText: "job-1-10" }, [job]],
    [{ searchText: "Job-10" }, []],
    [{ searchText: "10 JOB-1" }, [job]],
    [{ searchText: "nginx/web" }, []],
    [{ searchText: "7" }, [job]],
    [{ searchText: "nginx redis" }, []],
    [{ searchText: "web", strictCase: true }, []],
    [{ searchText: "Web", strictCase: true }, [nginx]],
    [{ searchText: "--" }, [nginx, job]],
    [{ searchText: "^JOB.*p$", regExpEnabled: true }, [job]],
    [{ searchText: "(", regExpEnabled: true }, []],
    [{ searchText: "x{|job\\-1", regExpEnabled: true }, [job]],
    [{ searchText: "nginx", searchFilters: [] }, []],
  ])("selects by %o", (given, selected) => {
    expect(search(given)).toEqual(selected);
  });
});
