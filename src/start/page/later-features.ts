import "./react-hook.ts";

import { accountFeatureForPage } from "#account/page/feature.ts";
import { assistantFeatureForPage } from "#assistant/page/feature.ts";
import { cloudsFeatureForPage } from "#clouds/page/feature.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { dashboardsFeatureForPage } from "#dashboards/page/feature.ts";
import { extensionsFeatureForPage } from "#extensions/page/feature.ts";
import { completePageFeature } from "#shell/windows/page/feature.ts";
import { spacesFeatureForPage } from "#spaces/page/feature.ts";
import { cloudNotificationsFeature } from "#workspace/notices/page/feature.ts";
import { telemetryPreferencesFeature } from "#workspace/preference-pages/page/feature.ts";

/** The areas that join a window once it is drawn, in a bundle of their own. Each lists its own features. */
export const laterWindowFeatures: readonly Feature[] = [
  accountFeatureForPage,
  // They stand in the top bar and in the preferences after what the others bring, which would move them.
  cloudNotificationsFeature,
  telemetryPreferencesFeature,
  cloudsFeatureForPage,
  spacesFeatureForPage,
  dashboardsFeatureForPage,
  assistantFeatureForPage,
  extensionsFeatureForPage,
  completePageFeature,
];
