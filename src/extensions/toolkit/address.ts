/*
 * Builds the loopback address of the package registry from the port in the build settings, with a
 * slash at the end.
 */
import { provide } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { packageRegistryAddressInjectionToken } from "./contracts.ts";

export const packageRegistryAddressInjectable = provide(
  packageRegistryAddressInjectionToken,
  (di) =>
    `http://127.0.0.1:${di.inject(buildSettingInjectionToken, "OSTREL_EXTENSION_PACKAGES_PORT")}/`,
);
