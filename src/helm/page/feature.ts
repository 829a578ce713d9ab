/*
 * Gathers the page's features for charts, releases, repositories, installing, upgrading, rolling
 * back and port forwards into one, so that a single dependency brings them all in.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { helmChartsFeature } from "#helm/charts/page/feature.ts";
import { installHelmChartTabFeature } from "#helm/installing/page/feature.ts";
import { portForwardFeature } from "#helm/port-forwards/page/feature.ts";
import { helmReleasesFeature } from "#helm/releases/page/feature.ts";
import { helmRepoAddDialogFeature } from "#helm/repositories/page/feature.ts";
import { helmReleaseRollbackDialogFeature } from "#helm/rolling-back/page/feature.ts";
import { upgradeChartFeature } from "#helm/upgrading/page/feature.ts";

/** Helm charts and releases, and port forwards, in every window. */
export const helmFeatureForPage = getFeature({
  id: "helm-for-page",
  // Nothing to register here: what this feature offers comes from its dependencies, so a new one
  // belongs in that list.
  register: () => {},
  dependencies: [
    helmChartsFeature,
    helmReleaseRollbackDialogFeature,
    helmReleasesFeature,
    helmRepoAddDialogFeature,
    installHelmChartTabFeature,
    portForwardFeature,
    upgradeChartFeature,
  ],
});
