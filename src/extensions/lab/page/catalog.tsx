/*
 * Shows the preference page on which users install and uninstall experiments. The rows come from
 * one asynchronous computation: it fetches the ids, waits for the remembered installations, looks
 * up each experiment and joins it with a live status and its two actions. The statuses live in a
 * map shared with the installing module, which writes the progress that the rows display. A failed
 * fetch gives no rows but leaves its message in a box, from which the empty table explains itself.
 * Safe mode blocks installing and leaves uninstalling possible.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken, isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Div, P, Span, Table, TBody, Td, Th, Tr } from "#ui/elements/elements.ts";
import {
  generalPreferenceNavigationGroupId,
  preferenceNavigationItemInjectionToken,
  preferencePageItemInjectionToken,
} from "#workspace/preferences/contracts.ts";
import {
  type LabExperiment,
  labExperimentInjectionToken,
  labExperimentsInjectionToken,
} from "../contracts.ts";
import {
  type ExperimentStatus,
  experimentInstallationStatusMapInjectable,
  installExperimentInjectable,
  installedExperimentsStateInjectable,
  setExperimentStatusInjectable,
  uninstallExperimentInjectable,
} from "./installing.ts";

/**
 * Names the page in the navigation item and in the token for its content. The two must stay equal
 * for the tab to lead to the catalog.
 */
const pageKind = "lab-experiment-catalog";

/** The message of the last attempt that failed. */
export const catalogFetchErrorInjectable = make("catalog-fetch-error", () =>
  observable.box<string | undefined>(undefined),
);

/**
 * The status is a computed value and not a plain one, so a change of status renders the row anew
 * without another fetch of the catalog.
 */
type CatalogRow = LabExperiment & {
  readonly status: IComputedValue<ExperimentStatus>;
  readonly install: () => Promise<void>;
  readonly uninstall: () => Promise<void>;
};

export const experimentsInCatalogInjectable = make("experiments-in-catalog", (di) => {
  const statuses = di.inject(experimentInstallationStatusMapInjectable);
  const setStatus = di.inject(setExperimentStatusInjectable);
  const fetchError = di.inject(catalogFetchErrorInjectable);
  const isSafeMode = di.inject(isSafeModeInjectionToken);
  const none: readonly CatalogRow[] = [];

  // The installer doesn't reject when verification or installation fails, so success is read from
  // the status map afterwards.
  const install = async ({ id, name }: LabExperiment) => {
    // The button is disabled in safe mode too. This also stops calls that don't come from the
    // button.
    if (isSafeMode) {
      return;
    }

    // Set before the first wait, so the row swaps its button for a spinner at once and can't be
    // clicked twice.
    setStatus(id, { type: "downloading" });
    await di.inject(installExperimentInjectable)(id, {
      experimentName: name,
      userInteraction: true,
    });

    // The installer has reported the error by now. Left as it is, a failed status would offer
    // Uninstall, so it is reset and the row offers Install for another try.
    if (statuses.get(id)?.type !== "installed") {
      setStatus(id, { type: "not-installed" });

      return;
    }

    // Remembered only after success. The installation at application start goes through this set,
    // so an experiment that failed its first installation isn't tried there.
    const installed = await di.inject(installedExperimentsStateInjectable);
    runInAction(() => installed.add(id));
    di.inject(tellTelemetryInjectionToken)({
      name: "lab-experiment-catalog",
      action: "install",
      userInteraction: true,
      params: { experimentId: id, experimentName: name },
    });
  };

  // Turns a rejection into an empty list and a stored message, so a failed fetch doesn't make the
  // computation of the rows reject.
  const fetchIds = async () => {
    try {
      const ids = await di.inject(labExperimentsInjectionToken)();
      // The message is cleared only once a fetch has succeeded, so the old one stays visible while
      // a new attempt runs.
      runInAction(() => fetchError.set(undefined));

      return ids;
    } catch (error) {
      runInAction(() => fetchError.set(getMessageOfError(error)));

      return [];
    }
  };

  return asyncComputed({
    getValueFromObservedPromise: async () => {
      // Must come before the lookups below: they read the catalog that this fetch has cached, and
      // reject for an id that isn't in it.
      const ids = await fetchIds();
      // The value isn't used. Waiting for it keeps rows from appearing before the remembered
      // installations have been loaded.
      await di.inject(installedExperimentsStateInjectable);
      // One lookup that rejects makes the whole list reject.
      const experiments = await Promise.all(ids.map(di.inject(labExperimentInjectionToken)));

      return experiments
        .map((experiment) => ({
          ...experiment,
          status: computed(
            (): ExperimentStatus => statuses.get(experiment.id) ?? { type: "not-installed" },
          ),
          install: () => install(experiment),
          // Passes the id and the name. The uninstaller sets the status itself, so nothing needs
          // to follow here.
          uninstall: () => di.inject(uninstallExperimentInjectable)(experiment),
        }))
        .sort((one, other) => one.name.localeCompare(other.name));
    },
    valueWhenPending: none,
    betweenUpdates: "show-latest-value",
  });
});

/**
 * The record type demands a label for each status, so a new status doesn't compile until it has
 * one here.
 */
const labels: Readonly<Record<ExperimentStatus["type"], string>> = {
  "not-installed": "Not installed",
  "not-loaded": "Not loaded",
  downloading: "Downloading",
  installing: "Installing",
  installed: "Installed",
  "security-failed": "Security failed",
  "install-failed": "Install failed",
  "download-failed": "Download failed",
};

/**
 * Chooses the button by status: a disabled one while work is under way, Install for what isn't
 * installed, and Uninstall for everything else.
 */
const Action = observer(({ status, install, uninstall }: CatalogRow) => {
  const isSafeMode = useInject(isSafeModeInjectionToken);
  const { type } = status.get();

  switch (type) {
    case "downloading":
    case "installing":
      return (
        <PlainButton $enabled={false}>
          <Spinner $size="s" />
          {labels[type]}...
        </PlainButton>
      );
    case "not-installed":
      return (
        <PrimaryButton {...forUserAlone} $enabled={!isSafeMode} $onClick={() => void install()}>
          Install
        </PrimaryButton>
      );
    // Holds for "installed", "not-loaded" and the failed statuses. An experiment that failed at
    // application start is still remembered, and one that safe mode skipped is too, so users need
    // a way to remove them.
    default:
      return <PlainButton $onClick={() => void uninstall()}>Uninstall</PlainButton>;
  }
});

const Row = observer((row: CatalogRow) => {
  // Only the failed statuses carry an `error`, which becomes the tooltip of the label.
  const status = row.status.get();

  return (
    <Tr>
      <Td>{row.name}</Td>
      <Td>{row.version}</Td>
      <Td>
        <Span $tooltip={"error" in status ? status.error : undefined}>{labels[status.type]}</Span>
      </Td>
      <Td>
        <Action {...row} />
      </Td>
    </Tr>
  );
});

const WhyEmpty = observer(({ isPending }: { readonly isPending: boolean }) => {
  const error = useInject(catalogFetchErrorInjectable).get();

  // Checked before `isPending`, so after a failure the message stays in place of the spinner until
  // a later fetch succeeds.
  if (error !== undefined) {
    return (
      <Span $tooltip={error}>
        Could not load experiment catalog. Check your network connection and try again.
      </Span>
    );
  }

  return isPending ? (
    <Div $flex={{ horizontalAlign: "center" }}>
      <Spinner $size="xl" />
    </Div>
  ) : (
    "No lab experiments available"
  );
});

const Catalog = observer(() => {
  const { value, pending } = useInject(experimentsInCatalogInjectable);
  const isSafeMode = useInject(isSafeModeInjectionToken);
  // Empty both before the first result and when there is nothing to list. `WhyEmpty` tells these
  // cases apart.
  const rows = value.get();

  return (
    <SectionBlock>
      <SectionBlock.Title>Experimental Features</SectionBlock.Title>
      <SectionBlock.Content>
        <P>
          {isSafeMode
            ? "Ostrel is running in safe mode. Experiments are not loaded and cannot be installed. You can uninstall experiments that were previously installed."
            : "Experimental features let you try out new functionality that is still in development. These features may be unstable, change without notice, or be removed entirely."}
        </P>
        <Table className="ExperimentCatalog">
          <thead>
            <tr>
              {["Name", "Version", "Status", ""].map((title) => (
                <Th key={title}>{title}</Th>
              ))}
            </tr>
          </thead>
          <TBody>
            {rows.map((row) => (
              <Row key={row.id} {...row} />
            ))}
            {rows.length === 0 && (
              <Tr>
                <Td colSpan={4}>
                  <WhyEmpty isPending={pending.get()} />
                </Td>
              </Tr>
            )}
          </TBody>
        </Table>
      </SectionBlock.Content>
    </SectionBlock>
  );
});

export const labExperimentCatalogPreferenceTabInjectable = getInjectable({
  id: "lab-experiment-catalog-preference-tab",
  injectionToken: preferenceNavigationItemInjectionToken,
  instantiate: (di) => ({
    id: "lab-experiment-catalog-tab",
    groupId: generalPreferenceNavigationGroupId,
    pathId: pageKind,
    kind: pageKind,
    label: "Experimental",
    orderNumber: 9998,
    isVisible: di.inject(buildSettingInjectionToken, "OSTREL_LAB_ADDRESS") !== "",
  }),
});

export const experimentCatalogPageItemInjectable = getInjectable({
  id: "experiment-catalog-page-item",
  injectionToken: preferencePageItemInjectionToken.for(pageKind),
  // Registered under the token for `pageKind`, the same value that the navigation item carries as
  // its `kind`.
  instantiate: () => ({
    id: "experiment-catalog-page-item",
    Component: Catalog,
    orderNumber: 10,
  }),
});

/**
 * The first column asks for the full width and the others don't wrap, so names take the space that
 * version, status and button leave.
 */
export const experimentCatalogStylesheet = asStylesheet({
  id: "extensions/lab/page/catalog.css",
  css: `
.ExperimentCatalog {
  width: 100%;
  border-collapse: collapse;
  border-bottom: 1px solid var(--borderColor);

  thead { border-block: 1px solid var(--borderColor); }
  :is(th, td) { padding: 6px 12px; text-align: left; vertical-align: top; }
  :is(th, td):first-child { width: 100%; padding-left: 0; }
  :is(th, td):last-child { padding-right: 0; white-space: nowrap; }
  :is(th, td):is(:nth-child(2), :nth-child(3)) { min-width: 96px; white-space: nowrap; }
}
`,
});
