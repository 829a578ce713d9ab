/*
 * Checks how a journal of what extensions were doing becomes a verdict: nothing, one culprit, a
 * search by halves, or too many suspects. The table judges single journals, and the tests after it
 * follow two runs in a row, an interrupted search and a search down to its last step. Journals
 * start from the defaults of `getJournal`, and a case sets only what matters to it.
 */
import { pick } from "es-toolkit";
import { expect, it } from "vitest";
import { interpretJournal, type Journal } from "./activity-journal.ts";
import { continueSearch, getVerdict, startSearch } from "./verdict.ts";

const getJournal = (phases: Readonly<Record<string, Journal["activity"][number]["phase"]>>) => ({
  endedCleanly: false,
  writtenAt: Date.now(),
  suspects: [] as readonly string[],
  activity: Object.entries(phases).map(([packageJsonPath, phase]) => ({ packageJsonPath, phase })),
});

/**
 * One more than the 32 suspects that a search accepts, so this falls just beyond the limit.
 */
const many = Object.fromEntries(
  Array.from({ length: 33 }, (_, index) => [index, "loaded"] as const),
);

it.each<[string, Partial<Journal>, object]>([
  ["nobody, where nothing was busy", {}, { kind: "nothing" }],
  [
    "who was running among others",
    getJournal({ a: "loaded", b: "running" }),
    { kind: "culprit", packageJsonPath: "b", misbehaviour: "crash-or-hang" },
  ],
  ["the only one that was busy", getJournal({ a: "loaded" }), { packageJsonPath: "a" }],
  [
    "who blanked the window, whoever was busy",
    { ...getJournal({ a: "running" }), blankedBy: "b" },
    { packageJsonPath: "b", misbehaviour: "blank-window" },
  ],
  [
    "some of several",
    getJournal({ a: "loaded", b: "loaded", c: "loaded" }),
    { kind: "search", diagnosis: { letsLoad: ["a", "b"], heldBack: ["c"], step: 1, steps: 3 } },
  ],
  ["none of too many", getJournal(many), { kind: "too-many-to-search" }],
  [
    "the one that a search had just let load, not who had stood the test",
    {
      ...getJournal({ a: "loaded", c: "loaded" }),
      diagnosis: { letsLoad: ["c"], heldBack: ["d"], step: 2, steps: 3 },
    },
    { kind: "culprit", packageJsonPath: "c", foundBy: "search", steps: 2 },
  ],
])("blames %s", (_whom, journal, verdict) => {
  // The empty journal supplies what a row leaves out, and `toMatchObject` lets a row name only the
  // fields it is about.
  expect(getVerdict({ ...getJournal({}), ...journal })).toMatchObject(verdict);
});

it("blames who ran when main ended as well only if that happens twice in a row", () => {
  const first = interpretJournal(getJournal({ a: "loaded", b: "running" }), false);
  // Only `suspects` is carried over from the first run, as the link between the two.
  const second = interpretJournal(
    { ...getJournal({ b: "running" }), ...pick(first, ["suspects"]) },
    false,
  );

  expect(getVerdict(first)).toEqual({ kind: "nothing" });
  expect(getVerdict(second)).toMatchObject({ kind: "culprit", packageJsonPath: "b" });
});

it("goes on with a search that the user has interrupted", () => {
  const diagnosis = startSearch(["a", "b", "c", "d"]);

  // Without activity there is no suspect, so the diagnosis comes back unchanged, still at step 1
  // of 3.
  expect(getVerdict({ ...getJournal({}), diagnosis })).toEqual({ kind: "search", diagnosis });
});

it("lets every suspect load in the end, each with fewer others", () => {
  // Of five suspects, three load first (half of 5, rounded up), then one of the two held back,
  // then the last. The loop ends once nothing is held back.
  const steps = [startSearch(["a", "b", "c", "d", "e"])];

  while (steps.at(-1)?.heldBack.length) {
    steps.push(continueSearch(steps.at(-1) as (typeof steps)[number]));
  }

  expect(steps.map(({ letsLoad }) => letsLoad)).toEqual([["a", "b", "c"], ["d"], ["e"]]);
});
