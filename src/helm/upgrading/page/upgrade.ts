/*
 * Sends the upgrade that a tab describes and reports how it went. A local chart location is
 * checked first, then the tab catches up with the cluster, and only then are release, version and
 * values read for the request. After a success the location is remembered and the tab is marked as
 * upgraded; a failure to remember is reported, but doesn't turn the upgrade into a failed one.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { refusalOfLocalChartLocation } from "#helm/charts/contracts.ts";
import {
  getReplacedRevision,
  requestHelmReleaseUpdateInjectionToken,
} from "#helm/releases/contracts.ts";
import { type DockTabProps, dockTabLifecycle } from "#workspace/dock/contracts.ts";
import { helmReleaseChartLocationsInjectionToken } from "../contracts.ts";
import { upgradeChartTabData } from "./tab-data.ts";

const noLocation =
  "This release has no configured Helm repository (this happens when a chart is installed from a local path, or its repository has been removed). To upgrade it, enter the location of its chart: a chart folder or a packaged .tgz.";

/** Upgrades a release to what its tab shows. */
export const upgradeChartInjectable = getInjectable({
  id: "upgrade-helm-chart",
  lifecycle: dockTabLifecycle,
  instantiate: (di, tab: DockTabProps) => async (): Promise<void> => {
    // What became of the last try takes the place of what became of the one before.
    const id = `upgrade ${tab.tabId}`;
    const data = di.inject(upgradeChartTabData.data, tab);
    const { chartLocation } = data;
    const input = data.input.get();
    const showError = (message: string) =>
      di.inject(showErrorNotificationInjectionToken)(message, { id, clusterId: input?.clusterId });
    const isLocal = chartLocation.isAsked.get();
    // Read once, before anything is awaited, so the location that is checked, sent and remembered
    // is the same one even if the field is edited meanwhile.
    const location = isLocal ? chartLocation.value.get() : "";

    if (isLocal && !location) {
      showError(noLocation);

      return;
    }

    const refusal = location && refusalOfLocalChartLocation(location);

    if (refusal) {
      showError(`Failed to update chart release: ${refusal}.`);

      return;
    }

    if (!input) {
      return;
    }

    const { clusterId, releaseName, releaseNamespace } = input;
    // Declared outside the try block because the steps after the request need them. Each path that
    // fails to set them returns.
    let values: string | undefined;
    let revision: number;

    try {
      // Others may have upgraded it a moment ago.
      await data.catchUp(input);
      // These reads must stay behind the catching up, which may replace what the tab holds. Read
      // earlier, they could describe a revision that is no longer the current one.
      const release = data.release.get();
      const version = data.version.value.get();
      values = data.values.value.get();

      // Ends without a notification. A local chart needs no version, whereas a chart from a
      // repository does.
      if (!release || values === undefined || !(isLocal || version)) {
        return;
      }

      // Kept from before the request, to be compared with the revision that the tab finds
      // afterwards.
      revision = release.getRevision();
      await di.inject(requestHelmReleaseUpdateInjectionToken, clusterId)(
        releaseName,
        releaseNamespace,
        version && !isLocal
          ? {
              chart: release.getChart(),
              repo: version.getRepository(),
              version: version.getVersion(),
              values,
            }
          : { localChartPath: location, values },
      );
    } catch (error) {
      // Also reached when catching up fails, in which case no update has been requested.
      showError(`Failed to update chart release. ${formatUnknownError(error)}`);

      return;
    }

    di.inject(showSuccessNotificationInjectionToken)("Chart Release successfully updated.", {
      id,
    });

    // Has its own try block, so that an error here isn't reported as a failed upgrade.
    try {
      if (location) {
        await di
          .inject(helmReleaseChartLocationsInjectionToken, clusterId)
          .remember(releaseNamespace, releaseName, location);
      }
    } catch (error) {
      showError(
        `The release was upgraded, but Ostrel could not remember its chart location for the next upgrade: ${formatUnknownError(error)}`,
      );
    }

    // Not awaited, so saving ends without waiting for the tab to refresh. The comparison stands in
    // the callback because the release has its new revision only after that; without a release, 0
    // is compared.
    void data.markAsUpgraded(values).then(() => {
      const replaced = getReplacedRevision(revision, data.release.get()?.getRevision() ?? 0);

      if (replaced) {
        showError(replaced);
      }
    });
  },
});
