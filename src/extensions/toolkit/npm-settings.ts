import { provide } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import {
  getAuthoritiesPathSegments,
  npmSettingsForPackagesInjectionToken,
  servedScope,
} from "./contracts.ts";

/** They are the same on every computer and for every user, so that extensions can be shared. */
export const npmSettingsForPackages = provide(npmSettingsForPackagesInjectionToken, (di) => {
  const port = di.inject(buildSettingInjectionToken, "OSTREL_EXTENSION_PACKAGES_PORT");

  return {
    [`${servedScope}:registry`]: `https://127.0.0.1:${port}/`,
    cafile: ["~", ...getAuthoritiesPathSegments(port)].join("/"),
  };
});
