/*
 * Runs `getEnforcementPlan` over a table in which each row is about one extension, `tool`. A row
 * gives what the policy says, what is installed and the steps expected, each only as far as it
 * differs from the defaults. The expected steps are laid over `emptyPlan` and compared whole, so a
 * step that a row doesn't name fails the test too.
 */
import { expect, it } from "vitest";
import type { ExtensionPermission } from "#extensions/governance/contracts.ts";
import { emptyPlan, getEnforcementPlan } from "./enforcement-plan.ts";
import type { InstalledPublicExtension } from "./installed-extension.ts";

const allowed = { permitted: true, pushed: false } as const;
const pushed = { permitted: true, pushed: true } as const;
const refused = { permitted: false, reason: "No." } as const;

/**
 * What the policy answers in a row. An empty one permits everything and pushes nothing.
 */
type Says = {
  readonly ofName?: ExtensionPermission;
  /** Of version 1.0.0, unless it is the same. */
  readonly ofVersion?: ExtensionPermission;
  readonly blacklists?: boolean;
  /** Whether the user had it before. */
  readonly isOwn?: boolean;
};

/**
 * One refusal in both its forms: as a plan gives it, and as an installed extension stores it. They
 * must agree, or the row "does so once" would see a changed reason and expect nothing in vain.
 */
const withholding = { because: "No.", causes: ["extension-not-allowed"] };
const withheld = { withheldBecause: "No.", withheldBy: ["extension-not-allowed"] };

// In the third column, `undefined` means that nothing is installed, and `{}` that version 1.0.0 is
// installed with the defaults below.
it.each<[string, Says, Partial<InstalledPublicExtension> | undefined, object]>([
  ["leaves alone what nobody minds", {}, {}, {}],
  ["installs what is pushed", { ofName: pushed }, undefined, { installs: ["tool"] }],
  ["holds back what is refused", { ofName: refused }, {}, { withholds: [["tool", withholding]] }],
  ["does so once", { ofName: refused }, withheld, {}],
  [
    "gives another reason when it has changed",
    { ofVersion: refused },
    withheld,
    { withholds: [["tool", { because: "No.", causes: ["version-not-allowed"] }]] },
  ],
  ["restores what is allowed again", {}, withheld, { restores: ["tool"] }],
  [
    "removes what is blacklisted, also when it is pushed",
    { ofName: pushed, blacklists: true },
    {},
    { blacklisted: ["tool"] },
  ],
  ["removes what is pushed no longer", {}, { pushed: true }, { uninstalls: ["tool"] }],
  [
    "gives back what the user had before it was pushed",
    { isOwn: true },
    { pushed: true },
    { returns: ["tool"] },
  ],
  [
    "replaces what is pushed at other versions",
    { ofName: pushed, ofVersion: refused },
    {},
    { replacements: ["tool"] },
  ],
  ["turns on what is pushed", { ofName: pushed }, { disabled: true }, { enables: ["tool"] }],
  ["leaves alone what is ungoverned", { ofName: refused }, { ungoverned: true }, {}],
])("%s", (_what, says, changes, plan) => {
  // The version follows the name unless a row says otherwise. So a refused name refuses 1.0.0 as
  // well, with the cause "extension-not-allowed", while a refused version alone gives
  // "version-not-allowed".
  const { ofName = allowed, ofVersion = ofName, blacklists = false, isOwn = false } = says;
  const extension = {
    name: "tool",
    version: "1.0.0",
    packageJsonPath: "/tool/package.json",
    pushed: false,
    ...changes,
  };

  expect(
    getEnforcementPlan({
      extensions: changes ? [extension] : [],
      ownNames: isOwn ? ["tool"] : [],
      pushedNames: ["tool"],
      busyNames: [],
      policy: {
        // Without a version, the question is about the extension in general.
        permissionFor: (_name, version) => (version === undefined ? ofName : ofVersion),
        isBlacklisted: () => blacklists,
        honoursUngovernedFlag: true,
      },
    }),
  ).toEqual({ ...emptyPlan, ...plan });
});
