/*
 * Draws the rows of the extensions branch and combines the installed extensions of all sources
 * into the one list that the rows, the menu items and the kinds read. The top row counts the
 * available updates from that list, while a row of an extension gets its record with its item and
 * passes it on to its status icons, menus and hover card. Components that read observables are
 * observers, so they redraw when a record changes. Safe mode and the navigator's actions come from
 * the container, and actions that may be absent are checked before use.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import type { NavigatorItemProps } from "#catalog/navigator-items/contracts.ts";
import {
  getNavigatorItemKindId,
  parseNavigatorItemKindId,
} from "#catalog/navigator-items/contracts.ts";
import { useItemDrillDown, useItemIsOpen } from "#catalog/navigator-items/page/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  type InstalledExtensionRecord,
  installedExtensionMenuKind,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import { ExtensionSourceIcon } from "#extensions/package-files/page/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import {
  AddIcon,
  ArrowCircleUpIcon,
  ErrorOutlineIcon,
  ExtensionIcon,
  PauseCircleIcon,
  SearchIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Badge, NewBadge } from "#ui/components/indicators/badge.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { NavigatorHoverCommands } from "#ui/components/navigator-items/hover-commands.tsx";
import {
  NavigatorBranchIndicator,
  NavigatorDrillDownButton,
  NavigatorItemActions,
  NavigatorItemIcon,
  NavigatorItemLabel,
  NavigatorItemName,
  NavigatorLeafIndicator,
  navigatorItemIconSize,
} from "#ui/components/navigator-items/navigator-items.tsx";
import { Button, ClickableDiv, Div } from "#ui/elements/elements.ts";
import { extensionsNavigatorActionsInjectable } from "./actions.ts";
import { InstalledExtensionCard } from "./extension-card.tsx";
import { HoverCard } from "./hover-card.tsx";
import { extensionsGroupKind, type InstalledExtensionItem } from "./kind-names.ts";
import {
  generalWithheldText,
  getUpdateIconText,
  getUpdatesText,
  getWithheldUpdateText,
  isHeldBackBySafeMode,
  safeModeText,
} from "./update-texts.ts";

/**
 * Passed along with each action and menu opened from here, to tell where in the interface it was
 * started.
 */
export const uiOrigin = "navigator";

/** The installed extensions of all origins, by their names. */
export const installedExtensionsOfNavigatorInjectable = make(
  "installed-extensions-of-navigator",
  (di) => combineInstalledExtensionRecords(di.injectMany(installedExtensionRecordsInjectionToken)),
);

/**
 * Has two forms: with updates, a count that leads to the installed extensions, and without them, a
 * button that looks for updates. If there are neither updates nor a way to check, nothing is
 * drawn.
 */
export const UpdateIndicator = getInjectableComponent<{ readonly kind: string }>({
  id: "update-indicator-of-extensions",
  // Drawing nothing keeps the top row in place without the count while the real component isn't
  // ready.
  PlaceholderComponent: () => null,
  Component: observer(({ kind }) => {
    const { checkForUpdates } = useInject(extensionsNavigatorActionsInjectable);
    const [isChecking, setIsChecking] = useState(false);
    // Counts extensions, not versions, and includes those whose update is pinned or switches to
    // another version.
    const count = useInject(installedExtensionsOfNavigatorInjectable)
      .get()
      .filter(({ availableUpdate }) => availableUpdate).length;
    // The folder's kind id has to be built within the same scope as this row's kind, or the
    // drill-down would point to a folder of another scope.
    const { scopeIds } = parseNavigatorItemKindId(kind);
    // The two strings are the path of ids to the folder, and must match the ids that the item
    // declarations give: "extensions", then "installed". It is a hook, so it is called before the
    // early return, whatever the count.
    const showInstalled = useItemDrillDown(
      getNavigatorItemKindId(extensionsGroupKind, scopeIds),
      "extensions",
      "installed",
    );

    // The number goes beside the icon, and the label and tooltip give it in words. For 3 the icon
    // is followed by 3, and a click opens the folder rather than updating anything.
    if (count > 0) {
      return (
        <Button
          aria-label={getUpdatesText(count)}
          $flex={{ verticalAlign: "center", gap: "3xs" }}
          $font={{ size: "xs" }}
          $tooltip={{ contentText: getUpdatesText(count), position: "right" }}
          $onClick={() => void showInstalled()}
        >
          <ArrowCircleUpIcon $size={navigatorItemIconSize} />
          {count}
        </Button>
      );
    }

    return (
      checkForUpdates && (
        <Button
          aria-label="Check for updates"
          $enabled={!isChecking}
          $tooltip={{
            contentText: isChecking ? "Checking for updates..." : "Check for updates",
            position: "right",
          }}
          $onClick={async () => {
            // Disables the button until the check is over, so a second click can't start another
            // one meanwhile.
            setIsChecking(true);

            try {
              await checkForUpdates(uiOrigin);
            } finally {
              // In a finally block, so a check that fails doesn't leave the button disabled for
              // good.
              setIsChecking(false);
            }
          }}
        >
          <ArrowCircleUpIcon $size={navigatorItemIconSize} />
        </Button>
      )
    );
  }),
});

/**
 * The top row shows the state of the whole branch: the update indicator belongs to the label,
 * while the safe mode badge and the drill-down button stand among the actions. The badge depends
 * on the same flag that disables updating in the menu.
 */
export const ExtensionsRow = observer(({ kind, ids, item }: NavigatorItemProps) => {
  const isOpen = useItemIsOpen(kind, ...ids);
  const isBlocked = useInject(extensionInstallationIsBlockedInjectionToken);
  const drillDown = useItemDrillDown(kind, ...ids);

  return (
    <>
      <NavigatorBranchIndicator isOpen={isOpen} />
      <NavigatorItemLabel>
        {item.name}
        <UpdateIndicator kind={kind} />
      </NavigatorItemLabel>
      <NavigatorItemActions>
        {isBlocked && (
          <Badge
            small
            label="SAFE MODE"
            $color="critical"
            $font={{ uppercase: true }}
            $tooltip={safeModeText}
          />
        )}
        <NewBadge />
        <NavigatorHoverCommands>
          <NavigatorDrillDownButton $onClick={() => void drillDown()} />
        </NavigatorHoverCommands>
      </NavigatorItemActions>
    </>
  );
});

/**
 * Needs no observer of its own for the name, which comes in with the item; whether the folder is
 * open comes from the hook.
 */
export const ExtensionsGroupRow = ({ kind, ids, item }: NavigatorItemProps) => (
  <>
    <NavigatorBranchIndicator isOpen={useItemIsOpen(kind, ...ids)} />
    <NavigatorItemLabel>{item.name}</NavigatorItemLabel>
  </>
);

export const ExtensionsCommandRow = ({ item }: NavigatorItemProps) => {
  // Goes by the item's id, with search for anything but "create", just as the activation of the
  // commands does.
  const Icon = item.id === "create" ? AddIcon : SearchIcon;

  return (
    <>
      <NavigatorLeafIndicator />
      <NavigatorItemIcon>
        <Icon $size={navigatorItemIconSize} />
      </NavigatorItemIcon>
      <NavigatorItemLabel>{item.name}</NavigatorItemLabel>
    </>
  );
};

/**
 * Puts the state of one extension into icons beside its name. The first three cases share the
 * place of the update icon and exclude each other: a running activity hides both the update and
 * the reason for having none. The icons for failure, withholding and safe mode are decided apart
 * from that, so a spinner and an error can stand side by side.
 */
const StatusIcons = observer(({ record }: { readonly record: InstalledExtensionRecord }) => {
  const { update } = useInject(extensionsNavigatorActionsInjectable);
  const isSafeMode = useInject(extensionInstallationIsBlockedInjectionToken);
  const { name, status, activity, errorMessage, withheldBecause, availableUpdate, pinnedVersion } =
    record;
  const whyNoUpdate = getWithheldUpdateText(record);
  // An error message counts as a failure whatever the status says, so an extension that still has
  // another status can show the error icon too.
  const hasFailed =
    ["corrupted", "incompatible", "failed"].includes(status) || errorMessage !== undefined;

  // A running activity shows as a spinner alone. Otherwise an available update gives a button,
  // faded if the version is pinned, and a withheld one gives a faded icon that can't be clicked.
  // Without the update action the button gets no click handler but still explains itself. A
  // failure without a message falls back to its status, as in "Extension is incompatible."
  return (
    <Div $flex={{ verticalAlign: "center", gap: "xxs" }}>
      {activity && <Spinner $size={navigatorItemIconSize} $tooltip={activity} />}
      {!activity && !availableUpdate && whyNoUpdate && (
        <ArrowCircleUpIcon $size={navigatorItemIconSize} $faded $tooltip={whyNoUpdate} />
      )}
      {!activity && availableUpdate && (
        <Button
          aria-label={getUpdateIconText(record)}
          $faded={pinnedVersion}
          $tooltip={getUpdateIconText(record)}
          {...(update && { $onClick: () => void update({ name, uiOrigin }) })}
        >
          <ArrowCircleUpIcon $size={navigatorItemIconSize} />
        </Button>
      )}
      {hasFailed && (
        <ErrorOutlineIcon
          $size="m"
          $color="critical"
          $tooltip={errorMessage ?? `Extension is ${status}.`}
        />
      )}
      {status === "withheld" && (
        <PauseCircleIcon $size="m" $tooltip={withheldBecause ?? generalWithheldText} />
      )}
      {isHeldBackBySafeMode(record, isSafeMode) && (
        <PauseCircleIcon $size="m" $tooltip={safeModeText} />
      )}
    </Div>
  );
});

/**
 * Draws either an extension or the remark that there is none, depending on the item's record. For
 * an extension, the same menu opens by right-click on the name and from the button among the
 * actions, and the hover card finds this row by being rendered inside it.
 */
export const InstalledExtensionRow = observer(
  ({ item }: NavigatorItemProps<InstalledExtensionItem>) => {
    // Hooks have to run in the same order in each render, so this one stands before the early
    // return for items without a record.
    const isSafeMode = useInject(extensionInstallationIsBlockedInjectionToken);
    const { record } = item;

    // The remark gets a plain icon and its text, with no menu, status or card, since all of those
    // need a record.
    if (!record) {
      return (
        <>
          <NavigatorLeafIndicator />
          <NavigatorItemIcon>
            <ExtensionIcon $size={navigatorItemIconSize} />
          </NavigatorItemIcon>
          <NavigatorItemLabel>{item.name}</NavigatorItemLabel>
        </>
      );
    }

    const { name } = item;
    const { status, origin, pushed, imageSource } = record;
    // Faded means not in use, whether by choice, by being withheld or by safe mode. A failed
    // extension isn't faded; its error icon tells of it.
    const isFaded =
      status === "disabled" || status === "withheld" || isHeldBackBySafeMode(record, isSafeMode);
    // Shared by both ways to open the menu, so its items get the same record and origin from
    // either.
    const menu = { data: { record, uiOrigin } };

    // The name's area is clickable but out of the tab order with a tabIndex of -1. The name may
    // shrink but doesn't grow, which keeps the status icons right after it instead of at the far
    // end.
    return (
      <>
        <NavigatorLeafIndicator />
        <NavigatorItemIcon>
          <ExtensionSourceIcon
            source={imageSource}
            $size={navigatorItemIconSize}
            $faded={isFaded}
          />
        </NavigatorItemIcon>
        <ClickableDiv
          $flex={{ verticalAlign: "center", gap: "xxs" }}
          $flexChild="shrinkable"
          tabIndex={-1}
          $dropDownMenu={dropDownMenu(installedExtensionMenuKind, {
            openOn: "right-click",
            ...menu,
          })}
        >
          <NavigatorItemName
            name={name}
            tooltip={name}
            $faded={isFaded}
            $style={{ flex: "0 1 auto" }}
          />
          <StatusIcons record={record} />
        </ClickableDiv>
        <NavigatorItemActions>
          <NavigatorHoverCommands>
            <MoreButton
              $size="m"
              aria-label={`Actions of ${name}`}
              $dropDownMenu={dropDownMenu(installedExtensionMenuKind, menu)}
            />
          </NavigatorHoverCommands>
          {origin === "Local" && <Badge small label="LOCAL" />}
          {pushed && (
            <Badge
              small
              label="PUSHED"
              $tooltip="Your organization installs this extension and keeps it up to date."
            />
          )}
        </NavigatorItemActions>
        <HoverCard>
          {(close) => <InstalledExtensionCard record={record} uiOrigin={uiOrigin} close={close} />}
        </HoverCard>
      </>
    );
  },
);
