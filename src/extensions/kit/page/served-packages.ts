/*
 * Builds the list of served packages: the library manifests, marked as not internal, followed by
 * the host packages whose tier suits the environment.
 */
import { provide } from "#core/container/injectable.ts";
import { nodeEnvInjectionToken } from "#core/platform/contracts.ts";
import { servedPackagesInjectionToken } from "../contracts.ts";
import teaching from "./host-packages/teaching.js";
import { libraryManifests } from "./library-manifests.ts";

export const servedPackagesInjectable = provide(servedPackagesInjectionToken, (di) => {
  // Any other value, or none, leaves out the "development-only" tier. Such a package, when listed,
  // still gets `isInternal: false`, since that is true for the tier "internal" alone.
  const isDevelopment = di.inject(nodeEnvInjectionToken) === "development";

  return [
    ...Object.values(libraryManifests).map((manifest) => ({ ...manifest, isInternal: false })),
    ...teaching.hostPackages
      .filter(({ tier }) => isDevelopment || tier !== "development-only")
      .map(({ name, version, tier }) => ({ name, version, isInternal: tier === "internal" })),
  ];
});
