/*
 * Describes one fixed computer and makes it the default answer for the platform facts in tests.
 * Its environment is "test", so the facts for production and for development are both false.
 */
import {
  getTestUtilRunnableForOverrides,
  registerDefaultTestDouble,
} from "#core/container/substitutes.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "./contracts.ts";

/** The computer that features are tried out on, whatever computer the tests run on. */
export const platformFactsForTests: PlatformFacts = {
  platform: "linux",
  architecture: "x64",
  nodeEnv: "test",
  isSnapPackage: false,
  isDebugging: false,
  isSafeMode: false,
  applicationVersion: "6.0.0",
  productName: "some-product-name",
  bundledKubectlVersion: "1.23.3",
  commandLineArguments: [],
  resourcesFolder: "/some-resources",
  homeFolder: "/home/some-user",
  temporaryFolder: "/some-temporary-files",
  workingFolder: "/home/some-user",
  integrationTestingFolder: undefined,
  operatingSystemDescription: "Linux 6.0.0",
  locale: "en-US",
  timeZone: "Etc/UTC",
};

/**
 * The double stands on the token, not on a certain injectable, so it also serves containers
 * without main's reader of the facts.
 */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  defaultOverrides: [
    registerDefaultTestDouble(platformFactsInjectionToken, () => () => platformFactsForTests),
  ],
});
