/*
 * Shows the details of one local extension in a tab of the main view, whose id is the path of the
 * extension's package.json. That path finds the record in the list and also keys the files read
 * from the folder, and the page is put together from both. The record gives name, status and
 * actions, while the files give the facts of the sidebar and the documents. Opening goes through a
 * function that focuses the tab if it exists already, so an extension doesn't get a second one.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import {
  getBasenameOfPathInjectionToken,
  getDirnameOfPathInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  type InstalledExtensionRecord,
  installedExtensionMenuKind,
} from "#extensions/installed/contracts.ts";
import { readExtensionFilesInjectable } from "#extensions/package-files/contracts.ts";
import {
  ExtensionDirectoryBanner,
  ExtensionDirectoryIcon,
  ExtensionFact,
  ExtensionMarkdown,
} from "#extensions/package-files/page/contracts.ts";
import { generationOfExtensionInjectionToken } from "#extensions/runtime/contracts.ts";
import { MoreButton, PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { EditIcon, ErrorOutlineIcon, ShareIcon } from "#ui/components/icons/named-icons.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { InfoPanel, Notice } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SidebarLayout, SidebarSection } from "#ui/components/layout/sidebar-layout.tsx";
import { LightWeightTabs } from "#ui/components/tabs/light-weight-tabs.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { getTabKind, type TabProps, useTabIconSize } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import {
  localExtensionListingInjectionToken,
  openLocalExtensionDetailsInjectionToken,
} from "../contracts.ts";
import { localExtensionRecordsInjectable } from "./records.ts";

type OfExtension = { readonly packageJsonPath: string };

const uiOrigin = "local-extension-details";

/** The texts and pictures in the folder of an extension, read again whenever it is built. */
export const filesOfLocalExtensionInjectable = getInjectable({
  id: "files-of-local-extension",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // There is one instance for each path, so the sidebar and the documents of an extension share
  // what was read.
  instantiate: (di, packageJsonPath: string) => {
    const getGeneration = di.inject(generationOfExtensionInjectionToken);

    // While a new reading is under way the former files stay visible, so the page doesn't fall
    // back to a spinner after each build.
    return asyncComputed({
      getValueFromObservedPromise: () => {
        // Called only to be tracked: it makes the computed depend on the generation, and without
        // it the files would stay as first read. It has to run before anything asynchronous, as
        // MobX doesn't track what is read after an await.
        getGeneration(packageJsonPath);

        return di.inject(readExtensionFilesInjectable)(packageJsonPath);
      },
      betweenUpdates: "show-latest-value",
    }).value;
  },
});

const Sidebar = observer(
  ({ record, packageJsonPath }: OfExtension & { readonly record: InstalledExtensionRecord }) => {
    const files = useInject(filesOfLocalExtensionInjectable, packageJsonPath).get();
    // Undefined both while the files are being read and when the manifest among them is not ok.
    // The sidebar then falls back on the record, which still gives version and location.
    const facts = files?.manifest.isOk ? files.manifest.value : undefined;
    const { version, directoryPath = "" } = record;

    return (
      <>
        <SidebarSection title="Details">
          {facts?.author && <ExtensionFact label="Author">{facts.author}</ExtensionFact>}
          {version && <ExtensionFact label="Version">{version}</ExtensionFact>}
          {facts?.license && <ExtensionFact label="License">{facts.license}</ExtensionFact>}
          <ExtensionFact label="Location" copied={directoryPath}>
            {directoryPath}
          </ExtensionFact>
        </SidebarSection>
        {(facts?.repository || facts?.homepage || facts?.issues) && (
          <SidebarSection title="Links">
            {facts.repository && (
              <ExtensionFact label="Repository" to={facts.repository} copied={facts.repository} />
            )}
            {facts.homepage && <ExtensionFact label="Homepage" to={facts.homepage} />}
            {facts.issues && (
              <ExtensionFact label="Issues" to={facts.issues}>
                Report a problem
              </ExtensionFact>
            )}
          </SidebarSection>
        )}
        {facts && facts.dependencies.length > 0 && (
          <SidebarSection title="Dependencies" collapsible>
            {facts.dependencies.map((name) => (
              <Span key={name} $font={{ forceWrap: true }}>
                {name}
              </Span>
            ))}
          </SidebarSection>
        )}
      </>
    );
  },
);

/**
 * Shows the readme or the changelog below two tabs. The choice is kept in the component, so it
 * starts at the readme whenever this is mounted anew.
 */
const Documents = observer(({ packageJsonPath }: OfExtension) => {
  const files = useInject(filesOfLocalExtensionInjectable, packageJsonPath).get();
  const [tab, setTab] = useState("readme");

  // No files means that the first reading has yet to finish. A file that is missing from a
  // finished reading leaves the space below the tabs empty instead.
  if (!files) {
    return <Spinner $size="xl" />;
  }

  const { readme, changelog } = files;
  const file = tab === "changelog" ? changelog : readme;

  return (
    <>
      <LightWeightTabs
        tabs={[
          { id: "readme", label: "Readme" },
          { id: "changelog", label: "Changes" },
        ]}
        selected={tab}
        onSelect={(id) => id !== undefined && setTab(id)}
      />
      {file && <ExtensionMarkdown file={file} />}
    </>
  );
});

/**
 * This is no observer itself. It is drawn anew when the details around it, which observe the list,
 * hand it a record.
 */
const Header = ({ record }: { readonly record: InstalledExtensionRecord }) => {
  // A record may come without publish or openForDevelopment, and the button is then left out. The
  // menu gets the whole record and is there in either case.
  const { name, version, directoryPath = "", publish, openForDevelopment } = record;

  return (
    <Div $flex={{ verticalAlign: "center", gap: "m" }} $padding={{ bottom: "xl" }}>
      <Div $padding="xs" $border={{ width: "xxs", color: "grey60", radius: "m" }}>
        <ExtensionDirectoryIcon directoryPath={directoryPath} $size="8xl" />
      </Div>
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $flexChild="shrinkable">
        <Span
          $font={{ size: "xl", bold: true, textOverflow: "ellipsis" }}
          $color="textHighlight"
          $tooltip={name}
        >
          {name}
        </Span>
        {version && <span>@{version}</span>}
        <Badge label="LOCAL" />
      </Div>
      {publish && (
        <PlainButton Icon={ShareIcon} $onClick={() => void publish(uiOrigin)}>
          Publish
        </PlainButton>
      )}
      {openForDevelopment && (
        <PrimaryButton Icon={EditIcon} $onClick={() => void openForDevelopment(uiOrigin)}>
          Edit
        </PrimaryButton>
      )}
      <MoreButton
        aria-label={`Actions of ${name}`}
        $dropDownMenu={dropDownMenu(installedExtensionMenuKind, { data: { record, uiOrigin } })}
      />
    </Div>
  );
};

export const LocalExtensionDetails = getInjectableComponent<OfExtension>({
  id: "local-extension-details",
  PlaceholderComponent: () => <Spinner $size="xl" />,
  Component: observer(({ packageJsonPath }) => {
    // Needed only when there is no record, to tell a list that is still being read from an
    // extension that is gone.
    const { pending } = useInject(localExtensionListingInjectionToken);
    const getBasename = useInject(getBasenameOfPathInjectionToken);
    const getDirname = useInject(getDirnameOfPathInjectionToken);
    // Record ids carry a prefix before the path: the tab of /work/notes/package.json looks for
    // "local:/work/notes/package.json". Both sides have to keep this form, or the page would say
    // that the extension is no longer installed.
    const record = useInject(localExtensionRecordsInjectable)
      .get()
      .find(({ id }) => id === `local:${packageJsonPath}`);

    // A tab can outlive its extension, for instance when it is uninstalled while the tab is open.
    // The name went with the record, so the folder stands in for it: /work/notes/package.json
    // gives "notes is no longer installed."
    if (!record) {
      return (
        <InfoPanel>
          {pending.get() ? (
            <Spinner $size="xl" />
          ) : (
            `${getBasename(getDirname(packageJsonPath))} is no longer installed.`
          )}
        </InfoPanel>
      );
    }

    // The reason for withholding has a notice of its own. An error line appears just for the
    // statuses corrupted, incompatible and failed, and without a message it names the status, as
    // in "Extension is failed."
    const { status, errorMessage, withheldBecause, description, directoryPath = "" } = record;

    return (
      <SidebarLayout
        className="LocalExtensionDetails"
        header={<Header record={record} />}
        sidebar={<Sidebar record={record} packageJsonPath={packageJsonPath} />}
        body={
          <Div $flex={{ direction: "vertical", gap: "m" }}>
            <Div $style={{ maxWidth: 640 }}>
              <ExtensionDirectoryBanner directoryPath={directoryPath} />
            </Div>
            {description && <P $font={{ forceWrap: true }}>{description}</P>}
            {withheldBecause && <Notice>{withheldBecause}</Notice>}
            {["corrupted", "incompatible", "failed"].includes(status) && (
              <Div $flex={{ verticalAlign: "center", gap: "xs" }} $color="critical">
                <ErrorOutlineIcon $size="m" />
                {errorMessage ?? `Extension is ${status}.`}
              </Div>
            )}
            <Documents packageJsonPath={packageJsonPath} />
          </Div>
        }
      />
    );
  }),
});

/**
 * Works from the path alone, so the tab keeps its title while the list is loading and after the
 * extension is gone. For /work/notes/package.json it says "notes", which is the folder and may
 * differ from the name in the manifest.
 */
const Title = ({ tabId }: TabProps) => {
  const directoryPath = useInject(getDirnameOfPathInjectionToken)(tabId);

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <ExtensionDirectoryIcon directoryPath={directoryPath} $size={useTabIconSize()} />
      <Span $font={{ textOverflow: "ellipsis" }}>
        {useInject(getBasenameOfPathInjectionToken)(directoryPath)}
      </Span>
    </Div>
  );
};

/** The details of an extension. The tab's id is the path of its `package.json`. */
export const localExtensionDetailsTab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind()("local-extension-details"),
  // The tab's id is handed on unchanged, so whoever opens the tab has to pass the full path of the
  // package.json and not its folder.
  Component: ({ tabId }) => <LocalExtensionDetails packageJsonPath={tabId} />,
  Title,
});

export const openLocalExtensionDetailsInjectable = provide(
  openLocalExtensionDetailsInjectionToken,
  (di) => async (tabId) => {
    // Whether the tab is open has to be known before choosing between focusing and opening it. The
    // promise resolves once the chosen step is done, and rejects if that step fails.
    const isOpen = await di.inject(localExtensionDetailsTab.tabIsOpen)({ tabId });
    await (isOpen
      ? di.inject(localExtensionDetailsTab.focusTab)({ tabId })
      : di.inject(localExtensionDetailsTab.openTab)({ tabId }));
  },
);

/**
 * The class has to match the className that the details give to their layout, otherwise width
 * limit and padding are lost.
 */
export const localExtensionDetailsStylesheet = asStylesheet({
  id: "extensions/local/page/details.css",
  css: ".LocalExtensionDetails { max-width: 1200px; padding: 24px; }",
});
