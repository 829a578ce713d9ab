/*
 * Puts together the card that shows an installed extension: head with state switch, description,
 * publisher, downloads, links, notice and buttons. Everything comes from one record, and parts
 * whose values are missing are left out. Only the avatar is loaded here, by the publisher line;
 * other data is expected to be in the record already. The state switch combines the status, safe
 * mode and the reasons for holding back into one word, one position and one tooltip.
 */
import { observer } from "mobx-react";
import { type ReactNode, useEffect, useState } from "react";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type {
  InstalledExtensionRecord,
  InstalledExtensionStatus,
} from "#extensions/installed/contracts.ts";
import { publicExtensionDownloadsGraphMenuKind } from "#extensions/marketplace/contracts.ts";
import {
  ExtensionSourceBanner,
  ExtensionSourceIcon,
} from "#extensions/package-files/page/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { Switch } from "#ui/components/controls/switch.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import {
  DownloadIcon,
  GitHubIcon,
  MedalIcon,
  NpmIcon,
  OpenInBrowserIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Avatar } from "#ui/components/indicators/avatar.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Button, ClickableDiv, Div, P, Span } from "#ui/elements/elements.ts";
import { type CardProps, extensionsNavigatorActionsInjectable } from "./actions.ts";
import { CardButtons } from "./card-buttons.tsx";
import { CardNotice } from "./card-notice.tsx";
import { generalWithheldText, isHeldBackBySafeMode, safeModeText } from "./update-texts.ts";

/**
 * The border on top separates each section from what stands above it, so the head of the card
 * needs none.
 */
const Section = ({ children }: { readonly children: ReactNode }) => (
  <Div
    $flex={{ direction: "vertical", gap: "s" }}
    $padding="s"
    $border={{ top: { width: "xxs", color: "grey60" } }}
  >
    {children}
  </Div>
);

/**
 * The avatar is an extra: the name shows at once, and the picture follows when it has loaded.
 * Without an author nothing is drawn, even if an email is known.
 */
const Publisher = observer(({ author, authorEmail }: InstalledExtensionRecord) => {
  const { loadAvatar } = useInject(extensionsNavigatorActionsInjectable);
  const [avatar, setAvatar] = useState<string>();

  useEffect(() => {
    // Guards against a late answer: if the author changes or the card closes while a picture
    // loads, that picture is ignored instead of appearing beside the wrong name. Without a
    // provider of avatars the whole chain is skipped.
    let isCurrent = true;
    void loadAvatar?.({
      ...(author && { name: author }),
      ...(authorEmail && { email: authorEmail }),
    }).then((loaded) => isCurrent && setAvatar(loaded));

    return () => {
      isCurrent = false;
    };
  }, [loadAvatar, author, authorEmail]);

  return (
    author && (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
        <Avatar title={author} src={avatar} colorHash={author} variant="circle" $size="xl" />
        <Span $color="textHighlight">{author}</Span>
        <Span $font={{ size: "xs" }}>Publisher</Span>
      </Div>
    )
  );
});

/**
 * Has the role of a link but works by its click handler, so that opening goes through the shared
 * action and is told to telemetry.
 */
const LinkButton = ({
  Icon,
  label,
  tooltip,
  onClick,
}: {
  readonly Icon: typeof NpmIcon;
  readonly label: string;
  readonly tooltip: string;
  readonly onClick: () => void;
}) => (
  <Button
    role="link"
    $flex={{ verticalAlign: "center", gap: "xxs" }}
    $color={{ normal: "textDefault", hover: "textHighlight" }}
    $tooltip={tooltip}
    $onClick={onClick}
  >
    <Icon $size="m" />
    {label}
  </Button>
);

/**
 * Takes no `close`, as opening a page in the browser leaves the card where it is.
 */
const Links = observer(({ record, uiOrigin }: Omit<CardProps, "close">) => {
  const { openLink } = useInject(extensionsNavigatorActionsInjectable);
  const { name, license, repositoryUrl, npmPage } = record;
  // `URL.parse` gives null for text that is no URL, where the constructor would throw while
  // rendering. The host must match exactly, so a subdomain gets the general icon and label.
  const isOnGitHub =
    repositoryUrl !== undefined && URL.parse(repositoryUrl)?.hostname === "github.com";

  return (
    <Div $flex={{ verticalAlign: "center", gap: "m", wrap: true }} $font={{ size: "xs" }}>
      {license && (
        <Div $flex={{ verticalAlign: "center", gap: "xxs" }}>
          <MedalIcon $size="m" />
          {license}
        </Div>
      )}
      {repositoryUrl && (
        <LinkButton
          Icon={isOnGitHub ? GitHubIcon : OpenInBrowserIcon}
          label={isOnGitHub ? "GitHub" : "Repository"}
          tooltip={`Open the repository of ${name}${isOnGitHub ? " on GitHub" : ""}`}
          onClick={() =>
            openLink({ extensionName: name, link: "repository", url: repositoryUrl, uiOrigin })
          }
        />
      )}
      {npmPage && (
        <LinkButton
          Icon={NpmIcon}
          label="npm"
          tooltip={`Open ${name} on npm`}
          onClick={() => openLink({ extensionName: name, link: "npm", url: npmPage, uiOrigin })}
        />
      )}
    </Div>
  );
});

/**
 * Typed by the status, so a new status does not compile until it has a word. Three different
 * failures share one word; the error message on the card tells more.
 */
const words: Readonly<Record<InstalledExtensionStatus, string>> = {
  enabled: "Enabled",
  disabled: "Disabled",
  withheld: "Held back",
  "not-loaded": "Not loaded",
  installing: "Installing",
  failed: "Does not run",
  corrupted: "Does not run",
  incompatible: "Does not run",
};

/**
 * Shows whether the extension is on and lets the user change that, if the record allows it. The
 * word and the switch may differ on purpose: in safe mode an extension can be "Held back" while
 * its switch stays on, because the user's own setting has not changed.
 */
const StateSwitch = observer(({ record, uiOrigin }: Omit<CardProps, "close">) => {
  const isSafeMode = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, status, setDisabled, withheldBecause, removalBlockedBecause } = record;
  const isWithheld = status === "withheld";
  const isHeldBack = isHeldBackBySafeMode(record, isSafeMode);
  // Explains why the switch is as it is. A withheld extension always gets a text, the general one
  // if it has none of its own. One that can be switched needs no reason, and for the rest the
  // reason against removal serves here too.
  const reason = isWithheld
    ? (withheldBecause ?? generalWithheldText)
    : setDisabled
      ? undefined
      : removalBlockedBecause;

  // With nothing to switch and nothing to explain, the whole control is left out.
  if (!setDisabled && !reason) {
    return null;
  }

  // On means not turned off and not withheld. An extension that failed or is still installing
  // therefore shows as on, with its word telling the rest.
  const isOn = status !== "disabled" && !isWithheld;
  // Both ways of being held back come before the word of the status: an "enabled" extension in
  // safe mode reads "Held back", not "Enabled".
  const word = isWithheld || isHeldBack ? "Held back" : words[status];

  // The switch speaks of on and the record of disabled, so the value is inverted: turning it on
  // calls `setDisabled` with false.
  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Span $font={{ size: "xs" }} $tooltip={isHeldBack ? safeModeText : undefined}>
        {word}
      </Span>
      <Div {...forUserAlone} $tooltip={reason}>
        <Switch
          size="small"
          aria-label={`${name} is turned on`}
          checked={isOn}
          $enabled={setDisabled !== undefined}
          onChange={(checked) => void setDisabled?.(!checked, uiOrigin)}
        />
      </Div>
    </Div>
  );
});

/** All about an installed extension, as it shows beside its row. */
export const InstalledExtensionCard = observer(({ record, uiOrigin, close }: CardProps) => {
  // The name stands in when there is no title.
  const { name, title = name, version, origin, activity, description, imageSource } = record;
  // Compared with undefined further down, so a total of 0 is still shown.
  const { totalDownloads } = record;
  // Being withheld outranks an error, and the colour follows the same order: highlighted for a
  // withheld extension, critical for an error.
  const whyNot = record.withheldBecause ?? record.errorMessage;

  return (
    <Div
      $flex={{ direction: "vertical" }}
      $style={{ width: "calc(var(--unit) * 52)" }}
      $border={{ width: "xxs", color: "borderPrimary", radius: "ml" }}
      $backgroundColor="backgroundPrimary"
      $boxShadow
      $overflow="hidden"
      $font={{ size: "s" }}
      $color="textDefault"
    >
      <Div $flex={{ verticalAlign: "center", gap: "s" }} $padding="s">
        <Div
          $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
          $flexChild="fixed"
          $padding="xs"
          $border={{ radius: "m" }}
          $backgroundColor="grey80"
        >
          <ExtensionSourceIcon source={imageSource} $size="5xl" />
        </Div>
        <Div $flex={{ direction: "vertical", gap: "xxs" }} $flexChild="shrinkable">
          <Span $font={{ bold: true, textOverflow: "ellipsis" }} $color="textHighlight">
            {title}
          </Span>
          <Div $flex={{ verticalAlign: "center", gap: "xs" }} $font={{ size: "xs" }}>
            {version && <span>v{version}</span>}
            <Badge small label={origin === "Local" ? "LOCAL" : "INSTALLED"} />
            {activity}
          </Div>
        </Div>
        <StateSwitch record={record} uiOrigin={uiOrigin} />
      </Div>
      <Section>
        {whyNot && (
          <P
            $color={record.withheldBecause ? "textHighlight" : "critical"}
            $font={{ lineHeight: "normal", forceWrap: true }}
          >
            {whyNot}
          </P>
        )}
        <ExtensionSourceBanner source={imageSource} />
        {description && (
          <P
            $font={{ lineHeight: "normal", forceWrap: true }}
            $style={{
              display: "-webkit-box",
              WebkitBoxOrient: "vertical",
              WebkitLineClamp: 3,
              overflow: "hidden",
            }}
          >
            {description}
          </P>
        )}
        <Button
          $color="link"
          $style={{ alignSelf: "flex-start" }}
          $onClick={() => {
            // The card goes first, so that it does not cover the details that open next.
            close();
            void record.openDetails(uiOrigin);
          }}
        >
          See more details →
        </Button>
        <Publisher {...record} />
        {totalDownloads !== undefined && (
          <ClickableDiv
            $anchor
            $flex={{ verticalAlign: "center", gap: "xxs" }}
            $dropDownMenu={dropDownMenu(publicExtensionDownloadsGraphMenuKind, {
              openOn: "hover",
              data: { name, uiOrigin },
            })}
          >
            {totalDownloads.toLocaleString()}
            <DownloadIcon $size="m" /> downloads
          </ClickableDiv>
        )}
      </Section>
      <Section>
        <Links record={record} uiOrigin={uiOrigin} />
        <CardNotice record={record} uiOrigin={uiOrigin} close={close} />
      </Section>
      <Section>
        <CardButtons record={record} uiOrigin={uiOrigin} close={close} />
      </Section>
    </Div>
  );
});
