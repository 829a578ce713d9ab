import { validRange } from "semver";
import { fitsRange } from "#extensions/kit/contracts.ts";

// Policies name extensions by patterns: "*", "@acme/*", "@acme/tool" or "@acme/tool@^2.0.0".

/**
 * What a pattern with a version says when none is asked about: a ban of some versions doesn't ban the
 * extension ("strict"), and who allows some lets it through ("permissive").
 */
type MatchingMode = "strict" | "permissive";

export const namesEveryExtension = "*";

/** "@acme" for "@acme/*". */
export const scopeOfExtensionNamePattern = (pattern: string): string | undefined =>
  pattern.startsWith("@") && pattern.endsWith("/*") ? pattern.slice(0, -2) : undefined;

type VersionedName = { readonly name: string; readonly range: string };

export const versionedExtensionNamePattern = (pattern: string): VersionedName | undefined => {
  const end = pattern.lastIndexOf("@");
  const range = pattern.slice(end + 1);

  return end > 0 && range && validRange(range) !== null
    ? { name: pattern.slice(0, end), range }
    : undefined;
};

export const matchesExtensionNamePattern = (
  pattern: string,
  mode: MatchingMode,
  name: string,
  version?: string,
): boolean => {
  if (pattern === namesEveryExtension) {
    return true;
  }

  const scope = scopeOfExtensionNamePattern(pattern);

  if (scope !== undefined) {
    return name.startsWith(`${scope}/`);
  }

  const versioned = versionedExtensionNamePattern(pattern);

  if (versioned) {
    return (
      versioned.name === name &&
      (version === undefined ? mode === "permissive" : fitsRange(version, versioned.range))
    );
  }

  return pattern !== "" && pattern === name;
};

export const matchesAnyExtensionNamePattern = (
  patterns: readonly string[],
  mode: MatchingMode,
  name: string,
  version?: string,
): boolean => patterns.some((pattern) => matchesExtensionNamePattern(pattern, mode, name, version));
