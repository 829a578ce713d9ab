/*
 * Checks the choice of a version with small registry documents, in which each version names the
 * range of the one host package that it needs. The first table is about a new installation, the
 * second about what is offered for an installed version, and the last test about what remains of
 * an offer while the organisation holds the extension back. In the tables, the last version
 * written is the latest, since `getPackument` takes the last key.
 */
import { mapValues } from "es-toolkit";
import { describe, expect, it } from "vitest";
import type { RegistryVersion } from "#extensions/registry/contracts.ts";
import {
  availabilityOfInstalledVersion,
  checkExplicitVersion,
  chooseFittingVersion,
  narrowAvailability,
} from "./fitting-versions.ts";

/**
 * The only host package that is served. The versions ask for `lodash` ^99.0.0 too, which is not in
 * this map, and so must not make them unfit.
 */
const hostServedVersions = new Map([["@k8sostrel/injectable", "2.1.0"]]);

/** By version: the range of the host package that it needs, or "deprecated". */
const getPackument = (versions: Readonly<Record<string, string>>, latest?: string) => ({
  name: "tool",
  latest: latest ?? Object.keys(versions).at(-1),
  versions: mapValues(
    versions,
    (needs, version): RegistryVersion =>
      needs === "deprecated"
        ? { version, deprecated: "Use another." }
        : { version, dependencies: { "@k8sostrel/injectable": needs, lodash: "^99.0.0" } },
  ),
});

/**
 * The very words of `getUnmetRequirement`, without a full stop, as the sentence around them is
 * completed elsewhere.
 */
const needs = "it needs @k8sostrel/injectable ^3.0.0, and this Ostrel has 2.1.0";

describe("the version to install", () => {
  it.each([
    ["is the latest", { "1.0.0": "*", "1.1.0": "*" }, {}, "1.1.0"],
    ["is none above the latest", { "1.1.0": "*", "1.0.0": "*" }, {}, "1.0.0"],
    ["is the highest that fits", { "1.0.0": "*", "1.9.0": "*", "2.0.0": "^3.0.0" }, {}, "1.9.0"],
    ["is no preview", { "1.0.0": "*", "2.0.0-beta.1": "*" }, {}, "1.0.0"],
    ["is deprecated only as the last", { "1.0.0": "*", "1.1.0": "deprecated" }, {}, "1.0.0"],
    ["may be deprecated", { "1.0.0": "^3.0.0", "1.1.0": "deprecated" }, {}, "1.1.0"],
    [
      "is one that is permitted",
      { "1.0.0": "*", "1.1.0": "*" },
      { isPermitted: (version: string) => version === "1.0.0" },
      "1.0.0",
    ],
    ["is none that does not fit", { "1.0.0": "^3.0.0" }, {}, undefined],
    ["does not fit if it must be", { "1.0.0": "^3.0.0" }, { unfitAsLastResort: true }, "1.0.0"],
  ])("%s", (_what, versions, options, expected) => {
    const chosen = chooseFittingVersion({
      packument: getPackument(versions as Readonly<Record<string, string>>),
      hostServedVersions,
      ...options,
    });

    // `undefined` in a row stands for no version found.
    expect(chosen.found ? chosen.version : undefined).toBe(expected);
  });

  // A preview is never chosen by itself, but passes here. The needs are still checked, so 2.0.0 is
  // refused.
  it("may be any that fits when the user chooses it", () => {
    const packument = getPackument({ "1.0.0-beta.1": "*", "2.0.0": "^3.0.0" });
    const check = (version: string) =>
      checkExplicitVersion({ packument, hostServedVersions, version });

    expect(check("1.0.0-beta.1")).toMatchObject({ found: true });
    expect(check("2.0.0")).toEqual({ found: false, reason: needs });
    // Every plain object inherits `constructor`, so a mere lookup would find something under this
    // name.
    expect(check("constructor")).toMatchObject({ found: false });
  });
});

const update = (version: string, because: string) => ({ kind: "update", version, because });

// The columns after the versions are the installed version, the versions that the policy refuses,
// and the next step, with `undefined` for staying without a word.
describe("an installed version", () => {
  it.each([
    ["stays as the latest", { "1.0.0": "*" }, "1.0.0", [], undefined],
    ["gets newer", { "1.0.0": "*", "1.1.0": "*" }, "1.0.0", [], update("1.1.0", "newer")],
    [
      "gets older to fit",
      { "1.0.0": "*", "2.0.0": "^3.0.0" },
      "2.0.0",
      [],
      update("1.0.0", "to-fit"),
    ],
    [
      "gets older to be permitted",
      { "1.0.0": "*", "2.0.0": "*" },
      "2.0.0",
      ["2.0.0"],
      update("1.0.0", "to-permit"),
    ],
    [
      "stays while the policy refuses the latest",
      { "1.0.0": "*", "2.0.0": "*" },
      "1.0.0",
      ["2.0.0"],
      { kind: "not-permitted", version: "2.0.0", reason: "No 2.0.0." },
    ],
    [
      "stays while the latest needs more",
      { "1.0.0": "*", "2.0.0": "^3.0.0" },
      "1.0.0",
      [],
      { kind: "needs-newer-ostrel", version: "2.0.0", reason: needs },
    ],
  ])("%s", (_what, versions, installedVersion, refused, expected) => {
    expect(
      availabilityOfInstalledVersion({
        packument: getPackument(versions as Readonly<Record<string, string>>),
        hostServedVersions,
        installedVersion,
        // The refused versions become the policy, and each reason names its version, so that a row
        // shows which one was asked about.
        isPermitted: (version) => !(refused as readonly string[]).includes(version),
        whyNotPermitted: (version) => `No ${version}.`,
      }),
    ).toEqual(expected);
  });

  // The same step to 2.0.0 is dropped when it is merely newer, and stays when it is there to
  // permit.
  it("only becomes what the organisation allows while that holds it back", () => {
    const isWithheld = { pushed: false, isWithheld: true };
    const newer = { kind: "update", version: "2.0.0", because: "newer" } as const;

    expect(narrowAvailability(newer, isWithheld)).toBeUndefined();
    expect(narrowAvailability({ ...newer, because: "to-permit" }, isWithheld)).toBeDefined();
  });
});
