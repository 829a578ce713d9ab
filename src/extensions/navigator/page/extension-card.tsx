import { observer } from "mobx-react";
import { type ReactNode, useEffect, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { InstalledExtensionRecord } from "#extensions/installed/contracts.ts";
import { publicExtensionDownloadsGraphMenuKind } from "#extensions/marketplace/contracts.ts";
import {
  ExtensionSourceBanner,
  ExtensionSourceIcon,
} from "#extensions/package-files/page/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import {
  ContentCopyIcon,
  DeleteOutlineIcon,
  DownloadIcon,
  EditIcon,
  GitHubIcon,
  MedalIcon,
  NpmIcon,
  OpenInBrowserIcon,
  ShareIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Avatar } from "#ui/components/indicators/avatar.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Button, ClickableDiv, Div, P, Span } from "#ui/elements/elements.ts";
import { extensionsNavigatorActionsInjectable } from "./actions.ts";
import {
  blockedInstallationText,
  generalWithheldText,
  isHeldBackBySafeMode,
  safeModeText,
} from "./update-texts.ts";

type Props = {
  readonly record: InstalledExtensionRecord;
  readonly uiOrigin: string;
  readonly close: () => void;
};

const Section = ({ children }: { readonly children: ReactNode }) => (
  <Div
    $flex={{ direction: "vertical", gap: "s" }}
    $padding="s"
    $border={{ top: { width: "xxs", color: "grey60" } }}
  >
    {children}
  </Div>
);

const Publisher = observer(({ author, authorEmail }: InstalledExtensionRecord) => {
  const { loadAvatar } = useInject(extensionsNavigatorActionsInjectable);
  const [avatar, setAvatar] = useState<string>();

  useEffect(() => {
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

const Links = observer(({ record, uiOrigin }: Omit<Props, "close">) => {
  const { openLink } = useInject(extensionsNavigatorActionsInjectable);
  const { name, license, repositoryUrl, npmPage } = record;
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

const UpdateNotice = ({
  title,
  detail,
  action,
}: {
  readonly title: string;
  readonly detail: string;
  readonly action: ReactNode;
}) => (
  <Div $flex={{ verticalAlign: "center", gap: "s" }}>
    <Div $flex={{ direction: "vertical", gap: "3xs" }} $flexChild="shrinkable">
      <Span $color="textHighlight">{title}</Span>
      <Span $font={{ size: "xs", forceWrap: true }}>{detail}</Span>
    </Div>
    {action}
  </Div>
);

const Notice = observer(({ record, uiOrigin, close }: Props) => {
  const { update, ostrelUpdate } = useInject(extensionsNavigatorActionsInjectable);
  const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, version, availableUpdate, pinnedVersion, activity } = record;

  if (availableUpdate && update) {
    const { toFit, toPermit } = availableUpdate;
    const getTitle = () => {
      if (toFit) {
        return "A version for this Ostrel";
      }

      return toPermit ? "A version your organization allows" : "New version available";
    };

    return (
      <UpdateNotice
        title={getTitle()}
        detail={`v${version} → v${availableUpdate.version}${pinnedVersion ? `. You have chosen to install explicit version ${version}: automatic updates leave it, and updating replaces your choice.` : ""}`}
        action={
          <PrimaryButton
            $enabled={!activity && !isBlocked}
            $tooltip={isBlocked ? blockedInstallationText : undefined}
            $onClick={() => {
              close();
              void update({ name, uiOrigin });
            }}
          >
            {toFit || toPermit ? "Switch" : "Update"}
          </PrimaryButton>
        }
      />
    );
  }

  const { updateWithheld, updateNeedingNewerOstrel } = record;

  if (updateWithheld) {
    return (
      <UpdateNotice
        title={updateWithheld.title}
        detail={updateWithheld.reason}
        action={
          <PrimaryButton $enabled={false} $tooltip={updateWithheld.reason}>
            Update
          </PrimaryButton>
        }
      />
    );
  }

  return (
    updateNeedingNewerOstrel && (
      <UpdateNotice
        title={`v${updateNeedingNewerOstrel.version} needs a newer Ostrel`}
        detail={updateNeedingNewerOstrel.reason}
        action={
          ostrelUpdate && (
            <PlainButton $onClick={() => void ostrelUpdate(uiOrigin)}>Update Ostrel</PlainButton>
          )
        }
      />
    )
  );
});

const PublishButton = ({ record, uiOrigin, close }: Props) => {
  const { publish, publishBlockedBecause } = record;
  const [reason, setReason] = useState<string>();

  useEffect(() => {
    let isCurrent = true;
    void publishBlockedBecause?.().then((found) => isCurrent && setReason(found));

    return () => {
      isCurrent = false;
    };
  }, [publishBlockedBecause]);

  return (
    publish && (
      <PlainButton
        Icon={ShareIcon}
        $enabled={!reason}
        $tooltip={reason}
        $onClick={() => {
          close();
          void publish(uiOrigin);
        }}
      >
        Publish
      </PlainButton>
    )
  );
};

const Footer = observer(({ record, uiOrigin, close }: Props) => {
  const { clone } = useInject(extensionsNavigatorActionsInjectable);
  const { name, origin, activity, uninstall, removalBlockedBecause, openForDevelopment } = record;
  const isCloned = origin === "Public" && record.repositoryUrl !== undefined && clone;
  const act = (action: () => unknown) => () => {
    close();
    void action();
  };

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      {(uninstall || removalBlockedBecause) && (
        <PlainButton
          Icon={DeleteOutlineIcon}
          $color="accent"
          $enabled={!activity && uninstall !== undefined}
          $tooltip={removalBlockedBecause}
          $onClick={act(() => uninstall?.(uiOrigin))}
        >
          Uninstall
        </PlainButton>
      )}
      <Div $flexChild />
      {isCloned && (
        <PlainButton Icon={ContentCopyIcon} $onClick={act(() => clone({ name, uiOrigin }))}>
          Clone
        </PlainButton>
      )}
      <PublishButton record={record} uiOrigin={uiOrigin} close={close} />
      {openForDevelopment && (
        <PrimaryButton Icon={EditIcon} $onClick={act(() => openForDevelopment(uiOrigin))}>
          Edit
        </PrimaryButton>
      )}
    </Div>
  );
});

const StateSwitch = observer(({ record, uiOrigin }: Omit<Props, "close">) => {
  const isSafeMode = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, status, setDisabled, withheldBecause, removalBlockedBecause } = record;
  const isWithheld = status === "withheld";
  const isHeldBack = isHeldBackBySafeMode(record, isSafeMode);
  const reason = isWithheld
    ? (withheldBecause ?? generalWithheldText)
    : setDisabled
      ? undefined
      : removalBlockedBecause;

  if (!setDisabled && !reason) {
    return null;
  }

  const isOn = status !== "disabled" && !isWithheld;
  const word = isWithheld || isHeldBack ? "Held back" : isOn ? "Enabled" : "Disabled";

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Span $font={{ size: "xs" }} $tooltip={isHeldBack ? safeModeText : undefined}>
        {word}
      </Span>
      <Div $tooltip={reason}>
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
export const InstalledExtensionCard = observer(({ record, uiOrigin, close }: Props) => {
  const { name, version, origin, activity, description, imageSource, totalDownloads } = record;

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
            {name}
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
        <Notice record={record} uiOrigin={uiOrigin} close={close} />
      </Section>
      <Section>
        <Footer record={record} uiOrigin={uiOrigin} close={close} />
      </Section>
    </Div>
  );
});
