import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";

// What extensions are built with has names that no public registry knows. The application serves these packages
// from its own build, to this computer alone. Others who use the computer could take the port first, and have the
// user run what they like: so npm takes the packages only from who has the certificate of the user's own Ostrel.

/** The settings that lead npm to the packages, by the names that they have in an `.npmrc`. */
export const npmSettingsForPackagesInjectionToken = getServiceInjectionToken<
  Readonly<Record<string, string>>
>("npm-settings-for-packages");

/**
 * Where the certificate lies, below the user's home: each Ostrel that he runs has a port, and a certificate, of its own.
 * The file replaces all authorities that npm knows, so these are in it as well.
 */
export const getAuthoritiesPathSegments = (port: string): readonly string[] => [
  ".k8sostrel",
  `extension-packages-${port}.pem`,
];

/** The scope of the packages. */
export const servedScope = "@k8sostrel";

/** Why npm can't get the packages from the user's own Ostrel, or nothing when it can. */
export const findObstacleToPackagesInjectable = getSharedFunction<
  () => Promise<string | undefined>
>("find-obstacle-to-packages");

/** A package of the build, with what its `package.json` says. */
export type PackedPackage = {
  readonly manifest: { readonly name: string; readonly version: string };
  /** The archive's name in the folder of the packages. */
  readonly file: string;
  /** Differs from that of a build with other contents, though the version is the same. */
  readonly digest: string;
};

/** The folder in the application's resources. `index.json` lists all `PackedPackage`s. */
export const packedPackagesFolder = "extension-packages";
