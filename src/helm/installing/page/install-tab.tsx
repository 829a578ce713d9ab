/*
 * Draws the dock tab in which a chart is installed, and opens such tabs. What a tab shows depends
 * on its data: nothing until the chart is known, a form with toolbar and editor while there is no
 * release, and the result once there is one. The components keep no state of their own besides a
 * handle on the editor. They read the observables of the tab data and hand changes back to its
 * setters, and installing is left to its install function.
 */
import { observer } from "mobx-react";
import { useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type ChartToInstall, showInstallChartTabInjectionToken } from "#helm/charts/contracts.ts";
import {
  type InstalledHelmRelease,
  showHelmReleaseInjectionToken,
} from "#helm/releases/contracts.ts";
import { NamespaceSelect } from "#resources/lists/namespaces/page/namespace-select.tsx";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import type { EditorHandle } from "#ui/components/code-editor/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { SaveIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import {
  Toolbar,
  ToolbarDivider,
  ToolbarItems,
  ToolbarResizableSeparator,
  ToolbarText,
} from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div, Pre } from "#ui/elements/elements.ts";
import {
  closeSpecificTabInjectionToken,
  type DockTabProps,
  openTabForInputInjectionToken,
} from "#workspace/dock/contracts.ts";
import { getDockTabInjectableBunch } from "#workspace/dock/declaring/contracts.ts";
import {
  EditorPanel,
  EditorSearchButton,
  EditorStatus,
  savingScope,
} from "#workspace/editor-panels/contracts.ts";
import { installChartTabData, installChartTabType } from "./tab-data.ts";

/**
 * Limits what can be typed into the name field. The name may also stay empty, in which case helm
 * is told to generate one.
 */
const longestReleaseName = 50;

/**
 * Takes the place of the form after an installation. The notes are kept in memory only, so after a
 * restart they are empty and their block is left out, while the name and the namespace are still
 * there.
 */
const Installed = ({
  tab,
  clusterId,
  release: { name, namespace, notes },
}: {
  readonly tab: DockTabProps;
  readonly clusterId: string;
  readonly release: InstalledHelmRelease;
}) => {
  const close = useInjectDeferAwait(closeSpecificTabInjectionToken, tab);
  const showRelease = useInject(showHelmReleaseInjectionToken);

  return (
    <Div
      $flex={{ direction: "vertical", gap: "m" }}
      $padding="m"
      $height="full"
      $overflow={{ y: "auto" }}
    >
      <Heading>
        {name} is installed in {namespace}
      </Heading>
      <Div $flex={{ gap: "s" }}>
        <PrimaryButton
          $onClick={async () => {
            // The tab closes only after the release has been shown. If showing it fails, the tab
            // stays and the user can try again.
            await showRelease({ clusterId, name, namespace });
            await close();
          }}
        >
          View release
        </PrimaryButton>
        <PlainButton $onClick={close}>Close tab</PlainButton>
      </Div>
      {notes && <Pre $style={{ whiteSpace: "pre-wrap" }}>{notes}</Pre>}
    </Div>
  );
};

/**
 * It has to be an observer, since it reads observables while rendering and would otherwise not
 * follow them. The hooks stand before the early returns because React needs the same hooks in the
 * same order on each render.
 */
const InstallChart = observer((tab: DockTabProps) => {
  const data = useInject(installChartTabData.data, tab);
  const editor = useRef<EditorHandle>(null);
  const chart = data.chart.get();
  const installed = data.installed.get();
  const values = data.values.get();
  const isInstalling = data.isInstalling.get();
  const whyNotInstallable = data.whyNotInstallable.get();

  // The input of the tab is loaded asynchronously, so there may be no chart yet in the first
  // renders.
  if (!chart) {
    return null;
  }

  // This comes before the form, so a tab whose chart is installed offers no second installation,
  // also after a restart.
  if (installed) {
    return <Installed tab={tab} clusterId={chart.clusterId} release={installed} />;
  }

  // The button, the shortcut scope around the toolbar and the saving of the editor share one
  // install function. Only the button is disabled while something is missing, so the function
  // checks the conditions again itself. The values are compared with undefined because an empty
  // text is valid: a chart without values gets an empty editor, not an endless spinner. Clearing
  // the namespace stores an empty string, which blocks the installation until another is selected.
  return (
    <Div $flex={{ direction: "vertical" }} $height="full">
      <KeyboardMouseShortcutScope id={savingScope} data={data.install}>
        <Toolbar>
          <ToolbarItems>
            <ToolbarButton
              Icon={SaveIcon}
              $tooltip={whyNotInstallable ?? "Install"}
              aria-label="Install"
              $enabled={!whyNotInstallable && !isInstalling}
              $onClick={data.install}
            />
            <ToolbarDivider />
            <EditorSearchButton monacoEditorRef={editor} />
            <EditorStatus
              waiting={isInstalling}
              submittingMessage="Installing..."
              error={data.error.get()}
            />
            <ToolbarResizableSeparator />
            <ToolbarText>Version</ToolbarText>
            <ToolbarSelect
              id={`install-helm-chart-version-${tab.tabId}`}
              options={data.versions.get()?.map((version) => version.getVersion()) ?? []}
              value={data.version.get()}
              onChange={(option) => option && data.setVersion(option.value)}
              menuPlacement="top"
              disabled={!data.versions.get()}
            />
            <ToolbarText>Namespace</ToolbarText>
            <NamespaceSelect
              clusterId={chart.clusterId}
              aria-label="Namespace"
              placeholder="Select..."
              value={data.namespace.get()}
              onChange={(option) => data.setNamespace(option?.value ?? "")}
              menuPlacement="top"
              themeName="toolbar"
            />
            <Input
              placeholder="Name (optional)"
              title="Release name"
              maxLength={longestReleaseName}
              value={data.releaseName.get()}
              onChange={data.setReleaseName}
            />
          </ToolbarItems>
        </Toolbar>
      </KeyboardMouseShortcutScope>
      {values === undefined ? (
        <Div $flex={{ verticalAlign: "center", horizontalAlign: "center" }} $flexChild>
          <Spinner $size="xl" />
        </Div>
      ) : (
        <EditorPanel
          {...tab}
          ref={editor}
          value={values}
          onChange={data.setValues}
          onError={data.setError}
          onSave={data.install}
        />
      )}
    </Div>
  );
});

/**
 * Ties the component to the tab type. The function below opens tabs with the same constant, and
 * the tab data is declared for it too.
 */
export const installChartTab = getDockTabInjectableBunch({
  type: installChartTabType,
  Icon: () => <Icon svg="helm" small />,
  Component: InstallChart,
});

/**
 * There is one opener for each dock, kept under the id of the dock.
 */
export const showInstallChartTabInjectable = getInjectable({
  id: "show-install-chart-tab",
  injectionToken: showInstallChartTabInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, dockId: string) => async (input: ChartToInstall) => {
    // The input is stored with the tab, and the tab data reads it back from there. For the chart
    // nginx of the repository stable, the title is "Helm Install: stable/nginx".
    await di.inject(
      openTabForInputInjectionToken,
      dockId,
    )({
      type: installChartTabType,
      title: `Helm Install: ${input.repo}/${input.name}`,
      input,
    });
  },
});
