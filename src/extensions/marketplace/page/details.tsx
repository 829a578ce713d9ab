import { type IObservableValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useState } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { copyToClipboardInjectionToken } from "#core/desktop-operations/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { localExtensionCloningInjectionToken } from "#extensions/local/contracts.ts";
import {
  type MarkdownFile,
  readExtensionFilesInjectable,
  readPublishedExtensionFilesInjectable,
} from "#extensions/package-files/contracts.ts";
import {
  ExtensionMarkdown,
  ExtensionSourceIcon,
} from "#extensions/package-files/page/contracts.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import {
  ArrowCircleUpIcon,
  ContentCopyIcon,
  ShareIcon,
} from "#ui/components/icons/named-icons.tsx";
import { InfoPanel, Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  SidebarFact,
  SidebarLayout,
  SidebarSection,
} from "#ui/components/layout/sidebar-layout.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import {
  getModalInjectableBunch,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { LightWeightTabs } from "#ui/components/tabs/light-weight-tabs.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import {
  type PublicExtensionRequest,
  sharePublicExtensionInjectionToken,
  sharePublicExtensionTooltip,
} from "../contracts.ts";
import { PublicExtensionButtons, UpdateButton, whyUpdate } from "./action-buttons.tsx";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { downloadsOfPublicExtensionInjectable, TotalDownloads } from "./downloads.tsx";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";
import { publicExtensionDetailsModalKind } from "./opening-details.ts";
import {
  packageInRegistryInjectable,
  publicExtensionSearchInjectable,
  unlistedPublicExtensionInjectable,
} from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { publicExtensionActionStateInjectable } from "./updates.ts";
import { VersionsTable } from "./versions-table.tsx";

type Props = { readonly listing: Listing; readonly uiOrigin: string };

/** The texts and pictures of a package, by name and version: from the disk where it is installed. */
export const filesOfPublicExtensionInjectable = getInjectable({
  id: "files-of-public-extension",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, id: string) => {
    const end = id.lastIndexOf("@");
    const [name, version] = [id.slice(0, end), id.slice(end + 1)];

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        const installed = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);

        if (installed?.version === version) {
          return di.inject(readExtensionFilesInjectable)(installed.packageJsonPath);
        }

        const read = await di.inject(readPublishedExtensionFilesInjectable)(name, version);

        return read.isOk ? read.value : { failure: read.error };
      },
    }).value;
  },
});

export const UpdateNotice = getInjectableComponent<PublicExtensionRequest>({
  id: "update-notice-of-public-extension",
  PlaceholderComponent: () => null,
  Component: observer(({ name, uiOrigin }) => {
    const state = useInject(publicExtensionActionStateInjectable)(name);

    if (state.kind !== "update") {
      return null;
    }

    const { toFit, toPermit, fromVersion, toVersion, pinned } = state;
    const title = toFit
      ? "A version that fits this Ostrel"
      : toPermit
        ? "A version your organization allows"
        : "New version available";

    return (
      <Notice $flex={{ verticalAlign: "center", gap: "s" }}>
        <ArrowCircleUpIcon $size="xl" />
        <Div $flex={{ direction: "vertical" }} $flexChild="shrinkable">
          <Span $color="textHighlight">{title}</Span>
          <span>
            v{fromVersion} → v{toVersion}
          </span>
          {pinned && <span>{whyUpdate(state)}</span>}
        </Div>
        <UpdateButton
          name={name}
          uiOrigin={uiOrigin}
          state={state}
          label={toFit || toPermit ? `Switch to ${toVersion}` : "Update"}
        />
      </Notice>
    );
  }),
});

const gitDownloadPage = "https://git-scm.com/downloads";

const CloneButton = observer(({ listing: { name, links }, uiOrigin }: Props) => {
  const [cloning] = useInject(cloningServicesInjectable);
  const { clone } = useInject(publicExtensionActionsInjectable);
  const tell = useInject(tellOfMarketplaceInjectable);
  const [isRunning, setIsRunning] = useState(false);
  const close = useRespondFromModal(publicExtensionDetailsModalKind);
  const repositoryUrl = links.repository;

  if (!cloning || !repositoryUrl) {
    return null;
  }

  const availability = cloning.availabilityFor(name).get();
  const isGitMissing =
    availability && !availability.available && availability.because === "git-missing";
  const getTooltip = () => {
    if (!availability) {
      return "Looking for Git.";
    }

    if (availability.available) {
      return "Copies its sources to this computer, builds them and opens them for editing.";
    }

    return availability.because === "forbidden"
      ? availability.reason
      : "Cloning needs Git, which is not installed.";
  };

  return (
    <>
      <PlainButton
        Icon={ContentCopyIcon}
        $enabled={availability?.available === true && !isRunning}
        $tooltip={getTooltip()}
        $onClick={async () => {
          setIsRunning(true);

          try {
            if (await clone({ name, repositoryUrl, uiOrigin })) {
              close();
            }
          } finally {
            setIsRunning(false);
          }
        }}
      >
        {isRunning ? "Cloning" : "Clone"}
      </PlainButton>
      {isGitMissing && (
        <BrowserLink
          to={gitDownloadPage}
          onLinkOpened={() =>
            tell("open-link", true, { extensionName: name, link: "install-git", uiOrigin })
          }
        >
          Install Git
        </BrowserLink>
      )}
    </>
  );
});

/** The services that clone extensions: at most one, while that can be done. */
export const cloningServicesInjectable = make("cloning-services-of-marketplace", (di) =>
  di.injectMany(localExtensionCloningInjectionToken),
);

const shorten = (address: string) =>
  address.replace(/^https?:\/\/(?:www\.)?/, "").replace(/\/$/, "");

const LinkFact = ({
  label,
  link,
  to,
  text = shorten(to),
  name,
  uiOrigin,
}: PublicExtensionRequest & {
  readonly label: string;
  readonly link: string;
  readonly to: string;
  readonly text?: string;
}) => {
  const copy = useInject(copyToClipboardInjectionToken);
  const tell = useInject(tellOfMarketplaceInjectable);

  return (
    <Div $flex={{ direction: "vertical" }}>
      <span>{label}</span>
      <Div $flex={{ verticalAlign: "center", gap: "xxs" }}>
        <BrowserLink
          to={to}
          $tooltip={to}
          $flexChild="shrinkable"
          $font={{ underline: true, textOverflow: "ellipsis" }}
          onLinkOpened={() => tell("open-link", true, { extensionName: name, link, uiOrigin })}
        >
          {text}
        </BrowserLink>
        <IconButton
          Icon={ContentCopyIcon}
          iconSize="m"
          label="Copy the address"
          $onClick={() => copy(to)}
        />
      </Div>
    </Div>
  );
};

const Facts = observer(({ listing, uiOrigin }: Props) => {
  const { name, version, publisher, license, date, links } = listing;
  const share = useInject(sharePublicExtensionInjectionToken);
  const found = useInject(packageInRegistryInjectable, name).value.get();
  const files = useInject(filesOfPublicExtensionInjectable, `${name}@${version}`).get();
  const issues = files && "manifest" in files && files.manifest.isOk && files.manifest.value.issues;
  const downloads = useInject(downloadsOfPublicExtensionInjectable, name).get();
  const scope = /^@([^/]+)\//.exec(name)?.[1];
  const request = { name, uiOrigin };

  return (
    <>
      <SidebarSection title="Details">
        {publisher && <SidebarFact label="Publisher">{publisher}</SidebarFact>}
        {scope && <SidebarFact label="Scope">{scope}</SidebarFact>}
        <SidebarFact label="Latest">{version}</SidebarFact>
        {date && (
          <SidebarFact label="Updated">
            <Span $tooltip={date.slice(0, 10)}>
              <ReactiveDuration timestamp={date} /> ago
            </Span>
          </SidebarFact>
        )}
        {downloads && (
          <SidebarFact label="Downloads">
            <TotalDownloads {...request} />
          </SidebarFact>
        )}
        {license && <SidebarFact label="License">{license}</SidebarFact>}
        {found?.isOk && (
          <SidebarFact label="Versions">{Object.keys(found.value.versions).length}</SidebarFact>
        )}
        <PlainButton
          Icon={ShareIcon}
          $tooltip={sharePublicExtensionTooltip}
          $onClick={() => void share(request)}
        >
          Share
        </PlainButton>
        <CloneButton listing={listing} uiOrigin={uiOrigin} />
      </SidebarSection>
      <SidebarSection title="Links" $hidden={!(issues || Object.values(links).some(Boolean))}>
        {links.repository && (
          <LinkFact {...request} label="Repository" link="repository" to={links.repository} />
        )}
        {links.npm && <LinkFact {...request} label="npm" link="npm" to={links.npm} text={name} />}
        {links.homepage && (
          <LinkFact {...request} label="Homepage" link="homepage" to={links.homepage} />
        )}
        {issues && (
          <LinkFact {...request} label="Issues" link="issues" to={issues} text="Report a problem" />
        )}
      </SidebarSection>
    </>
  );
});

const Document = observer(
  ({ id, kind }: { readonly id: string; readonly kind: "readme" | "changelog" }) => {
    const files = useInject(filesOfPublicExtensionInjectable, id).get();

    if (!files) {
      return <Spinner $size="xl" />;
    }

    if ("failure" in files) {
      return <P $tooltip={files.failure}>Could not load what its makers write about it.</P>;
    }

    const file: MarkdownFile | undefined = files[kind];

    return file ? <ExtensionMarkdown file={file} /> : <P>Its makers have written nothing here.</P>;
  },
);

/** The tab that the details of each extension show, as long as the window is there. */
export const publicExtensionDetailsTabBunch = getInjectableBunch({
  tab: getInjectable({
    id: "tab-of-public-extension-details",
    lifecycle: getKeyedSingletonLifecycle<string>(),
    instantiate: (_di, _name: string): IObservableValue<string> => observable.box("readme"),
  }),
});

const tabs = [
  { id: "readme", label: "Readme" },
  { id: "changelog", label: "Changes" },
  { id: "versions", label: "Versions" },
] as const;

export const PublicExtensionDetails = getInjectableComponent<Props>({
  id: "public-extension-details",
  Component: observer(({ listing, uiOrigin }) => {
    const { name, version, description } = listing;
    const tell = useInject(tellOfMarketplaceInjectable);
    const installed = useInject(installedPublicExtensionsStateInjectable).get(name);
    const source = installed
      ? { directoryPath: installed.packageJsonPath.replace(/[\\/]package\.json$/, "") }
      : { name, version };
    const shownTab = useInject(publicExtensionDetailsTabBunch.tab, name);
    const tab = shownTab.get();

    return (
      <SidebarLayout
        className="PublicExtensionDetails"
        header={
          <Div $flex={{ direction: "vertical", gap: "m" }} $padding={{ bottom: "m" }}>
            <Div $flex={{ verticalAlign: "center", gap: "m" }}>
              <ExtensionSourceIcon source={source} $size="8xl" />
              <P $flexChild="shrinkable" $font={{ forceWrap: true, lineHeight: "normal" }}>
                {description}
              </P>
              <PublicExtensionButtons name={name} description={description} uiOrigin={uiOrigin} />
            </Div>
            <UpdateNotice name={name} uiOrigin={uiOrigin} />
          </Div>
        }
        sidebar={<Facts listing={listing} uiOrigin={uiOrigin} />}
        body={
          <Div $flex={{ direction: "vertical", gap: "m" }}>
            <LightWeightTabs
              tabs={tabs}
              selected={tab}
              onSelect={(id) => {
                if (id !== undefined) {
                  runInAction(() => shownTab.set(id));
                  tell("show-details-tab", true, { extensionName: name, tab: id, uiOrigin });
                }
              }}
            />
            {tab === "versions" ? (
              <VersionsTable name={name} uiOrigin={uiOrigin} />
            ) : (
              <Document id={`${name}@${version}`} kind={tab === "changelog" ? tab : "readme"} />
            )}
          </Div>
        }
      />
    );
  }),
});

/** Looks for an extension that the marketplace doesn't show. What is installed can be seen without the registry. */
export const UnlistedExtension = getInjectableComponent<PublicExtensionRequest>({
  id: "unlisted-extension",
  Component: observer(({ name, uiOrigin }) => {
    const found = useInject(unlistedPublicExtensionInjectable, name).value.get();
    const installed = useInject(installedPublicExtensionsStateInjectable).get(name);

    if (!found) {
      return (
        <InfoPanel>
          <Spinner $size="xl" />
        </InfoPanel>
      );
    }

    const listing: Listing | undefined =
      (found.isOk ? found.value : undefined) ??
      (installed && { ...installed, keywords: [], popularity: 0, links: {} });

    return listing ? (
      <PublicExtensionDetails listing={listing} uiOrigin={uiOrigin} />
    ) : (
      <P>{name} is not listed on the npm registry right now.</P>
    );
  }),
});

/** The details of an extension of which only the name is known. */
export const PublicExtensionDetailsByName = getInjectableComponent<PublicExtensionRequest>({
  id: "public-extension-details-by-name",
  Component: observer(({ name, uiOrigin }) => {
    const found = useInject(publicExtensionSearchInjectable).value.get();
    const listing = found?.isOk ? found.value.find((other) => other.name === name) : undefined;

    if (!found) {
      return (
        <InfoPanel>
          <Spinner $size="xl" />
        </InfoPanel>
      );
    }

    return listing ? (
      <PublicExtensionDetails listing={listing} uiOrigin={uiOrigin} />
    ) : (
      <UnlistedExtension name={name} uiOrigin={uiOrigin} />
    );
  }),
});

const PublicExtensionDetailsModal = ({
  input: [{ name }],
}: ModalProps<[extension: { readonly name: string }]>) => {
  const respond = useRespondFromModal(publicExtensionDetailsModalKind);

  return (
    <TitledModal title={name} width={110} closeLabel="Close" onClose={() => respond()}>
      <PublicExtensionDetailsByName name={name} uiOrigin="public-extension-details" />
    </TitledModal>
  );
};

export const publicExtensionDetailsModalBunch = getModalInjectableBunch({
  kind: publicExtensionDetailsModalKind,
  Component: PublicExtensionDetailsModal,
  onClose: () => undefined,
});

export const publicExtensionDetailsStylesheet = asStylesheet({
  id: "extensions/marketplace/page/details.css",
  css: `
.PublicExtensionDetails { height: calc(90vh - 200px); }

.VersionsOfExtension {
  width: 100%;
  border-collapse: collapse;

  :is(th, td) { height: 36px; padding: 0 12px 0 0; text-align: left; white-space: nowrap; }
  th { color: var(--textColorAccent); font-weight: 600; }
  tr + tr { border-top: 1px solid var(--borderColor); }
}
`,
});
