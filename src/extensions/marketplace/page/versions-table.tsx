/*
 * Shows the published versions of one extension, each with a button that installs exactly that
 * version. The table reads the package from the registry, sorts and cuts its versions, and hands
 * each one to a row, which adds the downloads and passes the entry on to the button. The button
 * combines governance, safe mode, requirements and the shared installation phase into a single
 * reason that disables it and serves as its tooltip. The components observe these sources, so a
 * change of phase or permission shows without a reload.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { compareBuild, valid } from "semver";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import type { RegistryVersion } from "#extensions/registry/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { DownloadIcon, RefreshIcon } from "#ui/components/icons/named-icons.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, P, Span, Table, TBody, Td, Th, Tr } from "#ui/elements/elements.ts";
import type { PublicExtensionRequest } from "../contracts.ts";
import { getUnmetRequirement } from "../fitting-versions.ts";
import { notInSafeMode } from "./action-buttons.tsx";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { formatCount, weeklyDownloadsOfVersionsInjectable } from "./downloads.tsx";
import { activityTexts, installedPublicExtensionListInjectable } from "./installed-list.ts";
import { installationPhasesInjectable } from "./installed-state.ts";
import { packageInRegistryInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { installedByOrganization, servedVersionsInjectable } from "./updates.ts";

/**
 * The whole registry entry is passed, not just the version, because the check of requirements
 * needs it.
 */
type VersionProps = PublicExtensionRequest & { readonly entry: RegistryVersion };

export const InstallVersionButton = getInjectableComponent<VersionProps>({
  id: "install-version-of-public-extension",
  // Leaves the cell empty until the button can be shown.
  PlaceholderComponent: () => null,
  Component: observer(({ name, uiOrigin, entry }) => {
    const { version } = entry;
    const { permissionFor } = useInject(extensionGovernanceInjectionToken);
    const { installVersion } = useInject(publicExtensionActionsInjectable);
    const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
    const phase = useInject(installationPhasesInjectable).get(name)?.phase;
    const served = useInject(servedVersionsInjectable).get();
    // A first install still under way does not count as installed, so its row gets no badge too
    // early and the explanation does not speak of a replacement.
    const installed = useInject(installedPublicExtensionListInjectable)
      .get()
      .find((other) => other.name === name && other.status !== "installing");
    // The phase belongs to the extension and is seen by all its rows. This flag marks the row that
    // was clicked, so only that one shows the spinner.
    const [isRunning, setIsRunning] = useState(false);

    if (installed?.version === version) {
      return <Badge label="INSTALLED" />;
    }

    // The first reason that applies wins, so the order decides what the user reads: safe mode,
    // then the organization, then the version itself, then work under way.
    const getReason = () => {
      const ofName = permissionFor(name).get();
      const ofVersion = permissionFor(name, version).get();

      if (isBlocked) {
        return notInSafeMode;
      }

      // Asked for the name without a version: when the organization pushes an extension, the user
      // may not pick any of its versions.
      if (ofName.permitted && ofName.pushed) {
        return installedByOrganization;
      }

      if (!ofVersion.permitted) {
        return ofVersion.reason;
      }

      const unmet = getUnmetRequirement(entry, served);

      if (unmet) {
        // Turns a phrase into a sentence: "needs another version" becomes "Needs another version."
        return `${unmet.charAt(0).toUpperCase()}${unmet.slice(1)}.`;
      }

      // Blocks the other rows while an install is at work. The row that started it gets no reason
      // here, so its tooltip can tell the current activity instead.
      return phase && !isRunning ? "An install of this extension is at work." : undefined;
    };

    const reason = getReason();
    const explanation = installed
      ? `Puts ${version} in the place of ${installed.version}, and leaves it there until you update.`
      : `Installs ${version}, and leaves it there until you update.`;

    return (
      <PlainButton
        aria-label={`Install ${version}`}
        $height="xl"
        $enabled={!reason && !isRunning}
        $tooltip={reason ?? (isRunning && phase ? activityTexts[phase] : explanation)}
        $onClick={async () => {
          // Set before the install begins, so that a second click finds the button disabled.
          setIsRunning(true);

          try {
            await installVersion({ extension: { name }, version, uiOrigin });
          } finally {
            // Runs after a failure too; otherwise the button would stay disabled for as long as
            // the row is shown.
            setIsRunning(false);
          }
        }}
      >
        {isRunning && phase ? <Spinner $size="s" /> : <DownloadIcon $size="m" />}
        Install
      </PlainButton>
    );
  }),
});

/**
 * A deprecated version shows its badge even when it is the latest, as the status cell holds only
 * one of the two.
 */
const VersionRow = observer(
  ({ name, uiOrigin, entry, isLatest }: VersionProps & { readonly isLatest: boolean }) => {
    const { version, deprecated, publishedAt } = entry;
    // Without this setting there is no page to link to, and the version appears as plain text.
    const website = useInject(buildSettingInjectionToken, "OSTREL_NPM_WEBSITE");
    const tell = useInject(tellOfMarketplaceInjectable);
    // A version without a count gives NaN and an empty cell, while a count of 0 is a number and is
    // shown.
    const weekly = Number(useInject(weeklyDownloadsOfVersionsInjectable, name).get()[version]);
    const page = `${website}/package/${name}/v/${version}`;

    return (
      <Tr>
        <Td>
          {website ? (
            <BrowserLink
              to={page}
              $tooltip={page}
              onLinkOpened={() =>
                tell("open-link", true, {
                  extensionName: name,
                  link: "npm-version",
                  version,
                  uiOrigin,
                })
              }
            >
              {version}
            </BrowserLink>
          ) : (
            version
          )}
        </Td>
        <Td>
          {deprecated === undefined ? (
            <span>{isLatest ? "Latest" : "Published"}</span>
          ) : (
            <Badge label="DEPRECATED" $tooltip={deprecated} $color="warning" />
          )}
        </Td>
        <Td>{Number.isNaN(weekly) ? "" : formatCount(weekly)}</Td>
        <Td>
          {publishedAt && (
            <Span $tooltip={publishedAt.slice(0, 10)}>
              <ReactiveDuration timestamp={publishedAt} /> ago
            </Span>
          )}
        </Td>
        <Td $textAlign="right">
          <InstallVersionButton name={name} uiOrigin={uiOrigin} entry={entry} />
        </Td>
      </Tr>
    );
  },
);

/**
 * Limits the rows rendered at once. The cut comes after sorting, so the lowest versions are the
 * ones left out.
 */
const mostVersions = 200;

export const VersionsTable = observer(({ name, uiOrigin }: PublicExtensionRequest) => {
  const { value, invalidate } = useInject(packageInRegistryInjectable, name);
  const found = value.get();

  // No result yet means that the package is still loading; a failed load arrives as a result that
  // is not ok.
  if (!found) {
    return <Spinner $size="xl" />;
  }

  if (!found.isOk) {
    return (
      <Div $flex={{ verticalAlign: "center", gap: "s" }}>
        <P $tooltip={found.error}>Could not load the versions.</P>
        <PrimaryButton Icon={RefreshIcon} $onClick={() => invalidate()}>
          Retry
        </PrimaryButton>
      </Div>
    );
  }

  const { versions, latest } = found.value;
  // Versions that are not valid semver go first, because comparing them would throw. The arguments
  // are swapped to put the highest on top: 1.10.0 comes before 1.9.0, and 2.0.0-beta.1 before
  // both. The row marked as latest is therefore not necessarily the first.
  const entries = Object.values(versions)
    .filter(({ version }) => valid(version))
    .sort((one, other) => compareBuild(other.version, one.version))
    .slice(0, mostVersions);

  return (
    <Table className="VersionsOfExtension">
      <thead>
        <tr>
          {["Version", "Status", "Downloads, last 7 days", "Published", ""].map((title) => (
            <Th key={title}>{title}</Th>
          ))}
        </tr>
      </thead>
      <TBody>
        {entries.map((entry) => (
          <VersionRow
            key={entry.version}
            name={name}
            uiOrigin={uiOrigin}
            entry={entry}
            isLatest={entry.version === latest}
          />
        ))}
      </TBody>
    </Table>
  );
});
