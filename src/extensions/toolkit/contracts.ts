import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// What extensions are built with has names that no public registry knows. The application serves these packages
// from its own build, to this computer alone.

/** The scope of the packages, for the line of an `.npmrc` that leads to them. */
export const servedScope = "@k8sostrel";

/** The address where npm finds them. It stays the same, so that extensions can name it. */
export const packageRegistryAddressInjectionToken = getServiceInjectionToken<string>(
  "package-registry-address",
);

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
