/*
 * Decides from an organisation's claims whether an extension may be used, and sums up which ones
 * are pushed. Raw claims are first read into a complete set of rules, with a default for whatever
 * is absent or malformed, and the other functions work on that. Bans are matched strictly and
 * permissions permissively, which matters when no version is asked about. The decision and the
 * summary share the same reading of the pushed patterns, so they agree on what counts as pushed.
 */
import { isString } from "#core/utilities/values/guards.ts";
import { fitsRange } from "#extensions/kit/contracts.ts";
import {
  type ExtensionPermission,
  ostrelExtensionKeyword,
  type PushedExtensions,
} from "./contracts.ts";
import {
  matchesAnyExtensionNamePattern,
  namesEveryExtension,
  scopeOfExtensionNamePattern,
  versionedExtensionNamePattern,
} from "./name-patterns.ts";

/** The rules of an organisation for extensions, in the token of its users. All lists but the keywords hold patterns. */
export type ExtensionGovernanceClaims = {
  /**
   * Absent means everything, while an empty list leaves only what is pushed.
   */
  readonly allowed: readonly string[];
  readonly disallowed: readonly string[];
  readonly pushed: readonly string[];
  readonly blacklisted: readonly string[];
  readonly keywords: readonly string[];
  readonly localAllowed: boolean;
  readonly publishAllowed: boolean;
};

/**
 * A single element of another type makes the whole list fail. An empty array passes.
 */
export const isStringArray = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(isString);

/**
 * There is no partial result: `["tool", 1]` gives the fallback, not `["tool"]`.
 */
export const stringArrayOr = (value: unknown, fallback: readonly string[]): readonly string[] =>
  isStringArray(value) ? value : fallback;

/**
 * The string "false" is not a boolean, and gives the fallback.
 */
export const booleanOr = (value: unknown, fallback: boolean): boolean =>
  typeof value === "boolean" ? value : fallback;

export const extensionGovernanceClaimsOf = (
  claims: Readonly<Record<string, unknown>> = {},
): ExtensionGovernanceClaims => ({
  allowed: stringArrayOr(claims.extensions_allowed, [namesEveryExtension]),
  disallowed: stringArrayOr(claims.extensions_disallowed, []),
  pushed: stringArrayOr(claims.extensions_pushed, []),
  blacklisted: stringArrayOr(claims.extensions_blacklisted, []),
  keywords: stringArrayOr(claims.extensions_keywords, [ostrelExtensionKeyword]),
  localAllowed: booleanOr(claims.extensions_local_allowed, true),
  publishAllowed: booleanOr(claims.extensions_publish_allowed, true),
});

// Why an extension is not permitted, as users read it

export const extensionIsBlacklisted = "This extension is blacklisted.";
export const versionIsBlacklisted = (version: string): string =>
  `Version ${version} of this extension is blacklisted.`;
export const pushedAtOtherVersionsByOrganization = (range: string): string =>
  `Your organization pushes this extension at versions ${range}.`;
export const disallowedByOrganization = "Your organization does not allow this extension.";
export const versionDisallowedByOrganization = (version: string): string =>
  `Your organization does not allow version ${version} of this extension.`;
export const notAllowedByOrganization =
  "Your organization allows only the extensions it has listed.";
export const versionNotAllowedByOrganization =
  "Your organization allows only the versions of this extension it has listed.";

/**
 * Without a version, "tool@=1.0.0" does not make "tool" blacklisted; with version 1.0.0 it does.
 */
export const isBlacklistedOf = (
  { blacklisted }: ExtensionGovernanceClaims,
  name: string,
  version?: string,
): boolean => matchesAnyExtensionNamePattern(blacklisted, "strict", name, version);

/**
 * "tool@^2.0.0" becomes "tool". Scopes and plain names stay as they are.
 */
const withoutVersion = (pattern: string) => versionedExtensionNamePattern(pattern)?.name ?? pattern;

/** The names and scopes that are pushed. Pushing every extension is not supported. */
export const pushedPatternsOf = (claims: ExtensionGovernanceClaims): readonly string[] =>
  claims.pushed
    .filter((pattern) => pattern !== namesEveryExtension)
    .map(withoutVersion)
    .filter(
      (pattern) =>
        scopeOfExtensionNamePattern(pattern) !== undefined || !isBlacklistedOf(claims, pattern),
    );

/** The versions at which a name is pushed, or nothing where any will do. */
export const pushedRangeOf = (
  { pushed }: ExtensionGovernanceClaims,
  name: string,
): string | undefined => {
  const ranges = pushed
    .filter(
      (pattern) =>
        pattern !== namesEveryExtension &&
        matchesAnyExtensionNamePattern([withoutVersion(pattern)], "permissive", name),
    )
    .map((pattern) => versionedExtensionNamePattern(pattern)?.range);

  // "^2.0.0" and "~3.1.0" become "^2.0.0 || ~3.1.0". One pattern without a range lifts the limit
  // for the name. The length is tested because `every` is true for an empty list, which would give
  // an empty range.
  return ranges.length > 0 && ranges.every((range) => range !== undefined)
    ? ranges.join(" || ")
    : undefined;
};

export const pushedOf = (claims: ExtensionGovernanceClaims): PushedExtensions => {
  // A name pushed at two ranges appears twice once its versions are cut off. Empty patterns match
  // nothing and are dropped.
  const patterns = [...new Set(pushedPatternsOf(claims))].filter(Boolean);
  const names = patterns.filter((pattern) => scopeOfExtensionNamePattern(pattern) === undefined);

  return {
    names,
    scopes: patterns.flatMap((pattern) => scopeOfExtensionNamePattern(pattern) ?? []),
    versionRanges: Object.fromEntries(
      names.flatMap((name) => {
        // Names that may have any version are left out, so a missing key means no limit.
        const range = pushedRangeOf(claims, name);

        return range === undefined ? [] : [[name, range]];
      }),
    ),
  };
};

/** A ban holds before what is pushed, and that before what is disallowed or allowed. */
export const permissionOf = (
  claims: ExtensionGovernanceClaims,
  name: string,
  version?: string,
): ExtensionPermission => {
  const refuse = (reason: string): ExtensionPermission => ({ permitted: false, reason });

  if (isBlacklistedOf(claims, name, version)) {
    // Asking again without the version tells whether the whole extension is banned or just this
    // version, and so which reason is true.
    return refuse(
      version !== undefined && !isBlacklistedOf(claims, name)
        ? versionIsBlacklisted(version)
        : extensionIsBlacklisted,
    );
  }

  // Matched by name alone, so that a version outside the pushed range is refused here and does not
  // fall through to the lists below. A blacklisted member of a pushed scope never gets this far.
  if (matchesAnyExtensionNamePattern(pushedPatternsOf(claims), "permissive", name)) {
    const range = pushedRangeOf(claims, name);

    // With "^2.0.0 || ~3.1.0", version 1.0.0 is refused and 3.1.4 permitted. Without a version,
    // being pushed is enough.
    return version !== undefined && range !== undefined && !fitsRange(version, range)
      ? refuse(pushedAtOtherVersionsByOrganization(range))
      : { permitted: true, pushed: true };
  }

  // Takes the version as a parameter, so that it can also be asked about the extension as a whole.
  const isDisallowed = (asked?: string) =>
    matchesAnyExtensionNamePattern(claims.disallowed, "strict", name, asked);

  if (isDisallowed(version)) {
    return refuse(
      version !== undefined && !isDisallowed()
        ? versionDisallowedByOrganization(version)
        : disallowedByOrganization,
    );
  }

  // Permissive, so "tool@^1.0.0" allows "tool" while no version is known. Once 2.0.0 is asked
  // about, it is refused.
  const isAllowed = (asked?: string) =>
    matchesAnyExtensionNamePattern(claims.allowed, "permissive", name, asked);

  if (isAllowed(version)) {
    return { permitted: true, pushed: false };
  }

  // If the name alone would pass, only the version is at fault, and the reason says so.
  return refuse(
    version !== undefined && isAllowed()
      ? versionNotAllowedByOrganization
      : notAllowedByOrganization,
  );
};
