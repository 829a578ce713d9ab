/*
 * Shows the dock tab in which a Helm release is upgraded, and opens that tab for a given release.
 * The components inject the same data by their tab, so the version picked in the toolbar, the
 * chart location and the edited values meet in one state, which the save action reads too. Whether
 * a chart location is asked for decides three things together: what the toolbar shows, whether the
 * location row appears, and whether saving needs a chosen version. A component without output
 * compares the loaded revision with the cluster's list of releases and reloads the tab when they
 * differ.
 */
import { observer } from "mobx-react";
import { Suspense, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { HelmChart } from "#helm/charts/contracts.ts";
import {
  type HelmReleaseRecord,
  releasesInjectionToken,
  showUpgradeChartTabInjectionToken,
} from "#helm/releases/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { PathInput } from "#ui/components/inputs/path-input.tsx";
import { ToolbarText } from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import {
  clusterScopedDockIdInjectionToken,
  type DockTabProps,
  openTabForInputInjectionToken,
} from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import { EditorTab } from "#workspace/editor-panels/contracts.ts";
import {
  type LocalChart,
  type ReleaseToUpgrade,
  upgradeChartTabData,
  upgradeChartTabType,
} from "./tab-data.ts";
import { upgradeChartInjectable } from "./upgrade.ts";

/**
 * Goes through three stages: plain text where a chart location is asked for, a spinner until the
 * versions are there, then the select. Its parent renders it only once the release is loaded, so
 * the release can be read without a check.
 */
const VersionPicker = observer(
  ({ tab, release }: { readonly tab: DockTabProps; readonly release: HelmReleaseRecord }) => {
    const { chartLocation, isDeployedVersionKnown, version, versions } = useInject(
      upgradeChartTabData.data,
      tab,
    );
    const chart = release.getChart();
    const available = versions.get();
    const chosen = version.value.get();

    // Has to come before the check of the versions: the location row takes the place of the select
    // here, so the toolbar must not wait for a list.
    if (chartLocation.isAsked.get()) {
      return (
        <ToolbarText>
          /{chart} version: {release.getVersion() || "unknown"} (no repository)
        </ToolbarText>
      );
    }

    if (!available) {
      return <Spinner $size="s" />;
    }

    const isDeployedKnown = isDeployedVersionKnown.get();
    // The repository goes into the label only where the text before the select doesn't name one.
    // With 1.2.0 deployed and known, the options read "1.2.0 (deployed)" and "1.3.0"; otherwise
    // they read like "some-repo/1.3.0".
    const getLabel = (some: HelmChart) => {
      if (!isDeployedKnown) {
        return `${some.getRepository()}/${some.getVersion()}`;
      }

      return `${some.getVersion()}${some.getVersion() === release.getVersion() ? " (deployed)" : ""}`;
    };

    return (
      <>
        <ToolbarText>
          {isDeployedKnown
            ? `${chosen?.getRepository()}/${chart} version:`
            : `No repository has ${chart} ${release.getVersion()}. Upgrade to:`}
        </ToolbarText>
        <ToolbarSelect
          id={`upgrade-helm-chart-version-${tab.tabId}`}
          aria-label="Version"
          options={available.map((some) => ({ value: some, label: getLabel(some) }))}
          value={chosen}
          onChange={(option) => version.set(option?.value)}
          placeholder="Choose a chart..."
          menuPlacement="top"
        />
      </>
    );
  },
);

const LocalChartReading = ({ chart }: { readonly chart: LocalChart | undefined }) => {
  switch (chart?.state) {
    case "reading":
      return <Spinner $size="s" />;
    case "chart":
      return (
        <Span>
          Upgrades to {chart.name} {chart.version}
        </Span>
      );
    // Only a warning: the condition for saving doesn't look at this state, so the upgrade to a
    // chart of another name stays possible.
    case "other-chart":
      return (
        <Span $color="warning">
          Upgrades to {chart.name} {chart.version}, not to {chart.releaseChart}
        </Span>
      );
    case "problem":
      return <Span $color="critical">{chart.message}</Span>;
    // Covers an undefined chart as well, since the switch reads the state with optional chaining.
    default:
      return null;
  }
};

const ChartLocation = observer((tab: DockTabProps) => {
  const { chartLocation } = useInject(upgradeChartTabData.data, tab);

  // The setter is handed over detached from its object, so it has to work without "this".
  return (
    chartLocation.isAsked.get() && (
      <Div
        $flex={{ verticalAlign: "center", gap: "s" }}
        $padding={{ horizontal: "s", vertical: "xs" }}
      >
        <Span>Chart location</Span>
        <Div $style={{ width: 420 }}>
          <PathInput
            placeholder="Chart folder or packaged chart (.tgz)"
            value={chartLocation.location.get()}
            setValue={chartLocation.setLocation}
            fileExtensions={["tgz"]}
            pathKinds={["directory", "file"]}
          />
        </Div>
        <LocalChartReading chart={chartLocation.localChart.get()} />
      </Div>
    )
  );
});

/** Others may change a release while its tab is open. */
const FollowRelease = observer(
  ({ tab, input }: { readonly tab: DockTabProps; readonly input: ReleaseToUpgrade }) => {
    const { clusterId, releaseName, releaseNamespace } = input;
    const { release, reload } = useInject(upgradeChartTabData.data, tab);
    // Undefined until the tab has loaded its release.
    const known = release.get()?.getRevision();
    // Matched by name and namespace, because Helm allows the same release name in several
    // namespaces. It's undefined while the list has no such release.
    const current = useInject(releasesInjectionToken, { clusterId })
      .value.get()
      .find((some) => some.getName() === releaseName && some.getNs() === releaseNamespace)
      ?.getRevision();

    useEffect(() => {
      // Both revisions must be known, so a release that is missing from the list causes no reload.
      // If the tab holds 3 and the list says 4, the tab reloads; once it holds 4 too, the effect
      // runs again and does nothing.
      if (known && current && known !== current) {
        void reload();
      }
    }, [known, current, reload]);

    // There is nothing to show. Being a component of its own inside a Suspense boundary, it can
    // wait for the releases without hiding the editor around it.
    return null;
  },
);

/**
 * Renders nothing until the tab has an input. An error of the release goes before one of the
 * values, and takes the place of the spinner while there are no values.
 */
const UpgradeChart = observer((tab: DockTabProps) => {
  const data = useInject(upgradeChartTabData.data, tab);
  const upgrade = useInject(upgradeChartInjectable, tab);
  const input = data.input.get();
  const release = data.release.get();
  const releaseError = data.releaseError.get();
  const values = data.values.value.get();
  const valuesError = data.values.error.get();
  const problem = releaseError && `Cannot upgrade helm chart: ${releaseError}`;

  // Saving needs a loaded release, values without an error, and either a chosen version or the
  // local chart mode. A missing location doesn't disable the button; the save action answers that
  // with a notification.
  return (
    input && (
      <EditorTab
        tab={tab}
        value={values}
        onChange={data.values.set}
        onError={data.values.setError}
        error={problem || valuesError}
        save={upgrade}
        canSave={
          release !== undefined &&
          !valuesError &&
          (data.chartLocation.isAsked.get() || data.version.value.get() !== undefined)
        }
        savingMessage="Updating..."
        comparison={{
          label: "Compare with the current values",
          original: data.currentValues.get() ?? "",
        }}
        choices={release && <VersionPicker tab={tab} release={release} />}
      >
        <Suspense>
          <FollowRelease tab={tab} input={input} />
        </Suspense>
        <ChartLocation {...tab} />
        {values === undefined && <InfoPanel>{problem || <Spinner $size="xl" />}</InfoPanel>}
      </EditorTab>
    )
  );
});

export const upgradeChartTab = getDockTabInjectableBunch({
  type: upgradeChartTabType,
  Icon: () => <Icon svg="helm" small />,
  Component: UpgradeChart,
});

export const showUpgradeChartTabInjectable = getInjectable({
  id: "show-upgrade-chart-tab",
  injectionToken: showUpgradeChartTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One opener is kept for each cluster id, and the release comes with the call.
  instantiate: (di, clusterId: string) => async (release) => {
    const dockId = await di.inject(clusterScopedDockIdInjectionToken, clusterId);
    // The release is spread last, so its fields would win over one set before it.
    const input: ReleaseToUpgrade = { clusterId, ...release };
    await di.inject(
      openTabForInputInjectionToken,
      dockId,
    )({
      type: upgradeChartTabType,
      title: `Helm Upgrade: ${release.releaseName}`,
      input,
    });
  },
});
