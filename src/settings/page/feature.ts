import { getFeature } from "#core/container/features/feature.ts";
import { loginShellPageFeature } from "#settings/login-shell/page/feature.ts";
import { httpsProxyMigrationFeature, systemProxyFeature } from "#settings/proxies/feature.ts";
import { telemetryRendererFeature } from "#settings/telemetry/page/feature.ts";
import { baseStylesheetsFeature, themeRendererFeature } from "#settings/themes/page/feature.ts";
import { timeZonePageFeature } from "#settings/time-zone/page/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";

/** Preferences, themes and proxies, in every window. */
export const settingsFeatureForPage = getFeature({
  id: "settings-for-page",
  register: () => {},
  dependencies: [
    baseStylesheetsFeature,
    userPreferencesFeature,
    themeRendererFeature,
    httpsProxyMigrationFeature,
    systemProxyFeature,
    telemetryRendererFeature,
    timeZonePageFeature,
    loginShellPageFeature,
  ],
});
