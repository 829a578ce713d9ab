import { getFeature } from "#core/container/features/feature.ts";
import { loginShellMainFeature } from "#settings/login-shell/main/feature.ts";
import { pacProxyAgentFeature, systemProxyMainFeature } from "#settings/proxies/main/feature.ts";
import { telemetryMainFeature } from "#settings/telemetry/main/feature.ts";
import { themeMainFeature } from "#settings/themes/main/feature.ts";
import { userPreferencesMainFeature } from "#settings/user-preferences/main/feature.ts";

/** Preferences, themes and proxies, in the main process. */
export const settingsFeatureForMain = getFeature({
  id: "settings-for-main",
  register: () => {},
  dependencies: [
    userPreferencesMainFeature,
    telemetryMainFeature,
    themeMainFeature,
    pacProxyAgentFeature,
    systemProxyMainFeature,
    loginShellMainFeature,
  ],
});
