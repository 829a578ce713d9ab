/*
 * Renders the sidebar beside an extension: one section of details with buttons to share and clone,
 * and one of links. The listing passed in supplies what is known at once, while the package
 * document, the files and the downloads are read from observables keyed by name, or by name and
 * version. Because the component is an observer, rows that depend on those values appear once they
 * arrive. The link rows, the download total and the sharing call all work from one request of name
 * and origin.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { ExtensionFact } from "#extensions/package-files/page/contracts.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { ShareIcon } from "#ui/components/icons/named-icons.tsx";
import { SidebarFact, SidebarSection } from "#ui/components/layout/sidebar-layout.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Span } from "#ui/elements/elements.ts";
import {
  type PublicExtensionRequest,
  sharePublicExtensionInjectionToken,
  sharePublicExtensionTooltip,
} from "../contracts.ts";
import { CloneButton } from "./clone-button.tsx";
import { downloadsOfPublicExtensionInjectable, TotalDownloads } from "./downloads.tsx";
import { filesOfPublicExtensionInjectable } from "./files.ts";
import { packageInRegistryInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

type Props = { readonly listing: Listing; readonly uiOrigin: string };

/**
 * The same address is opened and copied. What gets reported is the fixed `link` key, such as
 * "npm", and not the label, so rewording a label leaves the telemetry unchanged.
 */
const LinkFact = ({
  label,
  link,
  to,
  text,
  name,
  uiOrigin,
}: PublicExtensionRequest & {
  readonly label: string;
  readonly link: string;
  readonly to: string;
  /**
   * The repository and homepage rows leave this out, so ExtensionFact gets no text from them.
   */
  readonly text?: string;
}) => {
  const tell = useInject(tellOfMarketplaceInjectable);

  return (
    <ExtensionFact
      label={label}
      to={to}
      copied={to}
      onLinkOpened={() => tell("open-link", true, { extensionName: name, link, uiOrigin })}
    >
      {text}
    </ExtensionFact>
  );
};

/** The facts about an extension and its links, beside its texts. */
export const Facts = observer(({ listing, uiOrigin }: Props) => {
  const { name, version, publisher, license, date, links } = listing;
  const share = useInject(sharePublicExtensionInjectionToken);
  const found = useInject(packageInRegistryInjectable, name).value.get();
  // The key has to be name, "@" and version, because the injectable splits it at the last "@".
  const files = useInject(filesOfPublicExtensionInjectable, `${name}@${version}`).get();
  // The files can be absent, or an object that holds only a failure, so both are ruled out before
  // the manifest's own result is read. In each of those cases this is falsy, which drops the
  // Issues row and lets the Links section hide when the listing has no links either.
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
