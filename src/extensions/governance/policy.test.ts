/*
 * Checks the decisions about single extensions and the summary of what is pushed. Both tests start
 * from raw claims as a token would hold them, so the reading of claims and its defaults are
 * covered too. The table pairs claims and an extension with the expected permission.
 */
import { expect, it } from "vitest";
import { extensionGovernanceClaimsOf, permissionOf, pushedOf } from "./policy.ts";

const allowed = { permitted: true, pushed: false };
const pushed = { permitted: true, pushed: true };
/**
 * The reasons are spelled out in this file instead of imported, so a changed wording fails here.
 */
const refused = (reason: string) => ({ permitted: false, reason });
const onlyListed = refused("Your organization allows only the extensions it has listed.");

it.each<[Record<string, unknown>, string, object]>([
  [{}, "tool", allowed],
  [{ extensions_allowed: "tool" }, "other", allowed],
  [{ extensions_allowed: [] }, "tool", onlyListed],
  [{ extensions_allowed: ["@acme/*"] }, "@acme/x@1.0.0", allowed],
  [{ extensions_allowed: ["@acme/*"] }, "@acmex/x", onlyListed],
  [{ extensions_allowed: ["@acme/x"] }, "@acme/x", allowed],
  [{ extensions_allowed: ["tool@^1.0.0"] }, "tool", allowed],
  [{ extensions_allowed: ["tool@^1.0.0"] }, "tool@1.4.0", allowed],
  [
    { extensions_allowed: ["tool@^1.0.0"] },
    "tool@2.0.0",
    refused("Your organization allows only the versions of this extension it has listed."),
  ],
  [{ extensions_allowed: ["tool@^1.0.0"] }, "other@1.0.0", onlyListed],
  [{ extensions_disallowed: ["tool@<1.2.0"] }, "tool", allowed],
  [
    { extensions_disallowed: ["tool@<1.2.0"] },
    "tool@1.1.0",
    refused("Your organization does not allow version 1.1.0 of this extension."),
  ],
  [
    { extensions_disallowed: ["tool"] },
    "tool@1.0.0",
    refused("Your organization does not allow this extension."),
  ],
  [{ extensions_blacklisted: ["tool@=1.0.0"] }, "tool", allowed],
  [
    { extensions_blacklisted: ["tool@=1.0.0"] },
    "tool@1.0.0",
    refused("Version 1.0.0 of this extension is blacklisted."),
  ],
  [{ extensions_pushed: ["tool"], extensions_disallowed: ["tool"] }, "tool@1.0.0", pushed],
  [
    { extensions_pushed: ["@acme/*"], extensions_blacklisted: ["@acme/bad"] },
    "@acme/bad@1.0.0",
    refused("This extension is blacklisted."),
  ],
  [
    { extensions_pushed: ["tool@^2.0.0", "tool@~3.1.0"] },
    "tool@1.0.0",
    refused("Your organization pushes this extension at versions ^2.0.0 || ~3.1.0."),
  ],
  [{ extensions_pushed: ["tool@^1.0.0", "tool"] }, "tool@7.0.0", pushed],
  [{ extensions_pushed: ["*"] }, "tool", allowed],
])("%j answers for %s", (claims, extension, expected) => {
  const [, name = "", version] = /^(.[^@]*)(?:@(.*))?$/.exec(extension) ?? [];

  expect(permissionOf(extensionGovernanceClaimsOf(claims), name, version)).toEqual(expected);
});

it("sums up what is pushed, without what is blacklisted", () => {
  // "any" is pushed both with and without a range, so it has no entry in `versionRanges`. The
  // scope stays although one of its extensions is blacklisted.
  const claims = extensionGovernanceClaimsOf({
    extensions_pushed: ["*", "tool@^2.0.0", "tool@~3.1.0", "@acme/*", "any", "any@^1.0.0", "bad"],
    extensions_blacklisted: ["bad", "@acme/worse"],
  });

  expect(pushedOf(claims)).toEqual({
    names: ["tool", "any"],
    scopes: ["@acme"],
    versionRanges: { tool: "^2.0.0 || ~3.1.0" },
  });
});
