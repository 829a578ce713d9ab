import { getSharedFunction, getSharedStream } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// Main puts the versions of public extensions on the disk, each in a folder of its own. Their folders are known by
// name and version alone, so that nobody can have another folder removed.

export type NamedVersion = { readonly name: string; readonly version: string };

/** Gives the path of the `package.json`, wherever it is there already or not. */
export const getPathOfVersionInjectable = getSharedFunction<
  (version: NamedVersion) => Promise<string>
>("get-path-of-public-extension-version");

/** Unpacks a version in the place of whatever an earlier attempt has left. */
export const unpackVersionInjectable = getSharedFunction<
  (version: NamedVersion, integrity: string) => Promise<Result<undefined, string>>
>("unpack-public-extension-version");

/** Installs what a version needs. Runs no scripts, and leaves out what the application serves. */
export const installDependenciesOfVersionInjectable = getSharedFunction<
  (version: NamedVersion) => Promise<Result<undefined, string>>
>("install-dependencies-of-public-extension-version");

export const removeVersionInjectable = getSharedFunction<
  (version: NamedVersion) => Promise<Result<undefined, string>>
>("remove-public-extension-version");

/** Removes all versions of a package but this one, also what was cut off on its way. */
export const removeOtherVersionsInjectable = getSharedFunction<
  (version: NamedVersion) => Promise<Result<undefined, string>>
>("remove-other-public-extension-versions");

/** Of each package that lies on the disk, the version that was there first: a later one may not be whole. */
export const listVersionsInjectable = getSharedFunction<() => Promise<readonly NamedVersion[]>>(
  "list-public-extension-versions",
);

/** Removes all versions of a package. */
export const removePackageInjectable = getSharedFunction<
  (name: string) => Promise<Result<undefined, string>>
>("remove-public-extension-package");

/** Removes what was left behind when something was cut off, but not what somebody is working on. */
export const removeAllVersionsButInjectable = getSharedFunction<
  (versions: readonly NamedVersion[]) => Promise<void>
>("remove-all-public-extension-versions-but");

/**
 * Yields whether this window alone may change an extension now. It may until the signal aborts, or its page is gone.
 */
export const reservePublicExtensionInjectable = getSharedStream<
  (
    name: string,
    options: { readonly waits: boolean },
    signal: AbortSignal,
  ) => AsyncIterable<boolean>
>("reserve-public-extension");
