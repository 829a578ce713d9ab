/*
 * Shows the details of an extension: a header with buttons, a sidebar of facts, and tabs for the
 * readme, the changes and the versions. The modal knows only a name, so the listing is sought in
 * steps: first in the current search, then on its own in the registry, and last among what is
 * installed. The listing found is brought up to the latest version when the registry's document
 * arrives. The chosen tab lives outside the components, by extension name, so it outlasts their
 * unmounting.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import type { MarkdownFile } from "#extensions/package-files/contracts.ts";
import {
  ExtensionMarkdown,
  ExtensionSourceIcon,
} from "#extensions/package-files/page/contracts.ts";
import type { Listing, RegistryDocument } from "#extensions/registry/contracts.ts";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SidebarLayout } from "#ui/components/layout/sidebar-layout.tsx";
import {
  getModalInjectableBunch,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { LightWeightTabs } from "#ui/components/tabs/light-weight-tabs.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import type { PublicExtensionRequest } from "../contracts.ts";
import { PublicExtensionButtons } from "./action-buttons.tsx";
import { Facts } from "./facts.tsx";
import { filesOfPublicExtensionInjectable } from "./files.ts";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";
import { publicExtensionDetailsModalKind } from "./opening-details.ts";
import {
  packageInRegistryInjectable,
  publicExtensionSearchInjectable,
  unlistedPublicExtensionInjectable,
} from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";
import { UpdateNotice } from "./update-notice.tsx";
import { VersionsTable } from "./versions-table.tsx";

type Props = { readonly listing: Listing; readonly uiOrigin: string };

/**
 * Hides the global Document of the DOM within this module. It shows one of four things: a spinner,
 * a failure, the text, or a sentence saying that there is none.
 */
const Document = observer(
  ({ id, kind }: { readonly id: string; readonly kind: "readme" | "changelog" }) => {
    // The id has the form name@version, so another version brings other files.
    const files = useInject(filesOfPublicExtensionInjectable, id).get();

    if (!files) {
      return <Spinner $size="xl" />;
    }

    // The reason for the failure is shown only in the tooltip.
    if ("failure" in files) {
      return <P $tooltip={files.failure}>Could not load what its makers write about it.</P>;
    }

    // Undefined when the package was read but has no such file, which is not a failure.
    const file: MarkdownFile | undefined = files[kind];

    return file ? <ExtensionMarkdown file={file} /> : <P>Its makers have written nothing here.</P>;
  },
);

/** The tab that the details of each extension show, as long as the window is there. */
export const publicExtensionDetailsTabBunch = getInjectableBunch({
  tab: getInjectable({
    id: "tab-of-public-extension-details",
    lifecycle: getKeyedSingletonLifecycle<string>(),
    // The lifecycle keeps one box for each name, so the name itself is not needed here. Each
    // extension starts on its readme.
    instantiate: (_di, _name: string): IObservableValue<string> => observable.box("readme"),
  }),
});

/**
 * The ids double as the values kept in the box of the shown tab.
 */
const tabs = [
  { id: "readme", label: "Readme" },
  { id: "changelog", label: "Changes" },
  { id: "versions", label: "Versions" },
] as const;

/** A listing as of now: the search may have found an older version. */
const withLatestVersion = (
  listing: Listing,
  { latest = listing.version, versions }: RegistryDocument,
): Listing => ({
  ...listing,
  version: latest,
  date: versions[latest]?.publishedAt ?? listing.date,
});

/**
 * Takes a listing that may be outdated and draws it at once, then draws it again when the registry
 * answers.
 */
export const PublicExtensionDetails = getInjectableComponent<Props>({
  id: "public-extension-details",
  Component: observer(({ listing: listed, uiOrigin }) => {
    // Undefined while the registry has not answered.
    const found = useInject(packageInRegistryInjectable, listed.name).value.get();
    // If the search found 1.2.0 and the registry names 1.3.0 as the latest, version and date are
    // those of 1.3.0. The old date stays if that version has no entry, and while the answer is
    // pending or has failed the listing is shown as it came.
    const listing = found?.isOk ? withLatestVersion(listed, found.value) : listed;
    // Taken from the merged listing on purpose: the id given to Document below then changes with
    // the version, and the texts follow it.
    const { name, version, description } = listing;
    const tell = useInject(tellOfMarketplaceInjectable);
    const installed = useInject(installedPublicExtensionsStateInjectable).get(name);
    // For an installed extension the icon comes from its directory on the disk, otherwise from the
    // published package. The pattern takes either kind of slash, so /a/b/package.json becomes
    // /a/b.
    const source = installed
      ? { directoryPath: installed.packageJsonPath.replace(/[\\/]package\.json$/, "") }
      : { name, version };
    const shownTab = useInject(publicExtensionDetailsTabBunch.tab, name);
    // The box may hold any string: "versions" shows the table, "changelog" the changes, and
    // anything else falls back to the readme.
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
                // The tabs may report that nothing is selected. The shown tab then stays, and
                // nothing is reported.
                if (id !== undefined) {
                  // Changes to observables belong in an action, and this handler runs outside of
                  // one.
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

    // Waits for the lookup even if the extension is installed, because a listing from the registry
    // takes precedence.
    if (!found) {
      return (
        <InfoPanel>
          <Spinner $size="xl" />
        </InfoPanel>
      );
    }

    // A failed lookup and one that found nothing are treated alike: the installed record steps in.
    // It lacks some fields of a listing, so these are filled with neutral values, and a missing
    // repository link for instance hides the clone button. What is neither found nor installed
    // leaves this undefined.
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
    // Only an exact match of the name counts, since a search can also return other extensions.
    const listing = found?.isOk ? found.value.find((other) => other.name === name) : undefined;

    // Without this wait, an extension would be looked up as unlisted before the search had a
    // chance to find it. A failed search does go on to that lookup.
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

/**
 * Passes on the name alone, so the window can be opened from places that hold no listing.
 */
const PublicExtensionDetailsModal = ({
  input: [{ name }],
}: ModalProps<[extension: { readonly name: string }]>) => {
  const respond = useRespondFromModal(publicExtensionDetailsModalKind);

  // The origin is fixed here, so actions within the window are told apart from those on the cards.
  return (
    <TitledModal title={name} width={110} closeLabel="Close" onClose={() => respond()}>
      <PublicExtensionDetailsByName name={name} uiOrigin="public-extension-details" />
    </TitledModal>
  );
};

export const publicExtensionDetailsModalBunch = getModalInjectableBunch({
  kind: publicExtensionDetailsModalKind,
  Component: PublicExtensionDetailsModal,
  // The window has no answer to give, however it is closed.
  onClose: () => undefined,
});

/**
 * The first rule gives the layout above a height that follows the window. In the table, the line
 * is drawn between neighbouring rows, so the first row of a group has none above it.
 */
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
