/*
 * Draws the list of installed extensions in the preferences, one row for each record, with a
 * button to the marketplace below. The records of all origins are combined into one observable
 * list, which the block reads as an observer. A row keeps no state of its own: it shows what the
 * record says and calls the functions the record carries, so a change shows up once the record
 * changes.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  type InstalledExtensionRecord,
  installedExtensionMenuKind,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import { openBrowsePublicExtensionsInjectionToken } from "#extensions/marketplace/contracts.ts";
import { ExtensionSourceIcon } from "#extensions/package-files/page/contracts.ts";
import { MoreButton, PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Switch } from "#ui/components/controls/switch.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { SearchIcon } from "#ui/components/icons/named-icons.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SectionBlock } from "#ui/components/layout/sections.tsx";
import { Button, Div, P, Span } from "#ui/elements/elements.ts";
import {
  extensionsPreferencePageItemToken,
  getPreferencePageItemInjectable,
} from "#workspace/preferences/contracts.ts";

/**
 * Goes along with every action begun here: opening details, switching, the menu and the
 * marketplace, to tell them where the user started.
 */
const uiOrigin = "settings";

/** The installed extensions of all origins, by their names. */
export const installedExtensionsOfPreferencesInjectable = make(
  "installed-extensions-of-preferences",
  (di) => combineInstalledExtensionRecords(di.injectMany(installedExtensionRecordsInjectionToken)),
);

const Row = observer(({ record }: { readonly record: InstalledExtensionRecord }) => {
  // The name stands in only where the title is `undefined`.
  const { name, title = name, version, origin, status, activity } = record;
  const { errorMessage, withheldBecause, removalBlockedBecause } = record;
  // Taken off the record and called on their own, so these functions must not rely on `this`.
  // Where `setDisabled` is undefined, the extension cannot be switched and the switch is greyed
  // out. The switch reports whether it is on, the function wants the opposite: turning on calls it
  // with `false`.
  const { setDisabled, openDetails, imageSource } = record;
  // Only one remark fits, and what is going on now goes first. With an activity and an error
  // message both set, the activity shows, in the normal colour; the critical colour is kept for
  // when the error itself is the text.
  const remark = activity ?? withheldBecause ?? errorMessage;
  // Any status but these two counts as on, so an extension with an error message can still show as
  // turned on.
  const isOn = status !== "disabled" && status !== "withheld";

  return (
    <Div
      $flex={{ verticalAlign: "center", gap: "s" }}
      $padding={{ vertical: "xs" }}
      $border={{ bottom: { width: "xxs", color: "grey60" } }}
    >
      <ExtensionSourceIcon source={imageSource} $size="3xl" $faded={!isOn} />
      <Div $flex={{ direction: "vertical", gap: "3xs" }} $flexChild="shrinkable">
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <Button
            $color={{ normal: "textHighlight", hover: "link" }}
            $font={{ textOverflow: "ellipsis" }}
            $onClick={() => void openDetails(uiOrigin)}
          >
            {title}
          </Button>
          {version && <Span $font={{ size: "xs" }}>v{version}</Span>}
          {origin === "Local" && <Badge small label="LOCAL" />}
        </Div>
        {remark && (
          <Span
            $font={{ size: "xs", forceWrap: true }}
            $color={errorMessage && !activity && !withheldBecause ? "critical" : "textDefault"}
          >
            {remark}
          </Span>
        )}
      </Div>
      <Div $tooltip={withheldBecause ?? removalBlockedBecause}>
        <Switch
          size="small"
          aria-label={`${title} is turned on`}
          checked={isOn}
          $enabled={setDisabled !== undefined}
          onChange={(checked) => void setDisabled?.(!checked, uiOrigin)}
        />
      </Div>
      <MoreButton
        aria-label={`Actions of ${title}`}
        $dropDownMenu={dropDownMenu(installedExtensionMenuKind, { data: { record, uiOrigin } })}
      />
    </Div>
  );
});

/**
 * Injecting many gives an empty list where nothing provides the marketplace, so this block works
 * without that feature.
 */
export const openMarketplaceOfPreferencesInjectable = make(
  "open-marketplace-of-preferences",
  (di) => di.injectMany(openBrowsePublicExtensionsInjectionToken),
);

export const InstalledExtensionsBlock = getInjectableComponent({
  id: "installed-extensions-block",
  PlaceholderComponent: () => <Spinner />,
  Component: observer(() => {
    const records = useInject(installedExtensionsOfPreferencesInjectable).get();
    // Takes the first provider. With none, `browse` is `undefined` and the button is left out.
    const [browse] = useInject(openMarketplaceOfPreferencesInjectable);

    return (
      <SectionBlock>
        <SectionBlock.Title>Installed Extensions</SectionBlock.Title>
        <SectionBlock.Content>
          {records.length === 0 && <P>None yet.</P>}
          <div>
            {records.map((record) => (
              <Row key={record.id} record={record} />
            ))}
          </div>
          {browse && (
            <Div $flex>
              <PlainButton Icon={SearchIcon} $onClick={() => void browse(uiOrigin)}>
                Browse Marketplace
              </PlainButton>
            </Div>
          )}
        </SectionBlock.Content>
      </SectionBlock>
    );
  }),
});

export const installedExtensionsBlockInjectable = getPreferencePageItemInjectable(
  "installed-extensions-preference-block",
  extensionsPreferencePageItemToken,
  {
    id: "installed-extensions",
    orderNumber: 10,
    Component: InstalledExtensionsBlock,
    isForUserAlone: true,
  },
);
