/*
 * Provides the marketplace as a tab of the main view: the page with search field, filters and
 * listing, the tab's title, its styles, and the function that opens it. The search text lives in
 * an injectable outside the page, so the field writes there and is redrawn from there. Opening
 * reports to telemetry and refreshes the search before it focuses the tab or creates it.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { provide } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { SearchInput } from "#ui/components/filters/search-input.tsx";
import { ExtensionIcon } from "#ui/components/icons/named-icons.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { getTabKind, useTabIconSize } from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { openBrowsePublicExtensionsInjectionToken } from "../contracts.ts";
import { browseViewOrigin } from "./filters.ts";
import { PublicExtensionFilterChips, PublicExtensionListing } from "./listing.tsx";
import { openDetailsOfPublicExtensionInjectable } from "./opening-details.ts";
import { publicExtensionSearchInjectable, publicExtensionSearchTextInjectable } from "./search.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

const Marketplace = observer(() => {
  const { text, set } = useInject(publicExtensionSearchTextInjectable);
  const openDetails = useInject(openDetailsOfPublicExtensionInjectable);

  return (
    <div className="Marketplace">
      <Div $flex={{ direction: "vertical", gap: "m" }}>
        <Heading.Page>Marketplace</Heading.Page>
        <SearchInput
          autoFocus
          value={text.get()}
          onChange={set}
          placeholder="Search extensions"
          $height="3xl"
        />
        <PublicExtensionFilterChips />
        <PublicExtensionListing
          onDetails={({ name }) => openDetails({ name, uiOrigin: browseViewOrigin })}
        />
      </Div>
    </div>
  );
});

const Title = () => (
  <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
    <ExtensionIcon $size={useTabIconSize()} />
    <Span $font={{ textOverflow: "ellipsis" }}>Marketplace</Span>
  </Div>
);

/**
 * Checking, focusing and opening all use this one id. That is what makes a second request find the
 * tab that is already there instead of adding another.
 */
const tabId = "marketplace";

export const marketplaceTab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind()("marketplace"),
  Component: Marketplace,
  Title,
});

export const openBrowsePublicExtensionsInjectable = provide(
  openBrowsePublicExtensionsInjectionToken,
  (di) => async (uiOrigin) => {
    di.inject(tellOfMarketplaceInjectable)("browse", true, { uiOrigin });
    // Refreshing comes before the check, so a tab that is already open gets new results too and
    // not just the focus. It is not waited for: the tab can appear while the search still runs.
    di.inject(publicExtensionSearchInjectable).refresh();
    const isOpen = await di.inject(marketplaceTab.tabIsOpen)({ tabId });
    await (isOpen
      ? di.inject(marketplaceTab.focusTab)({ tabId })
      : di.inject(marketplaceTab.openTab)({ tabId }));
  },
);

/**
 * The inner `min(240px, 100%)` lets a card shrink in a container narrower than 240px, where a
 * plain 240px would overflow. At 800px three columns fit (3 × 240 + 2 × 16 = 752) and stretch to
 * 256px each; a fourth would need 1008px.
 */
export const marketplaceStylesheet = asStylesheet({
  id: "extensions/marketplace/page/marketplace.css",
  css: `
.Marketplace {
  height: 100%;
  padding: 24px;
  overflow-y: auto;

  > * { max-width: 1600px; margin: 0 auto; }

  .cards {
    display: grid;
    grid-template-columns: repeat(auto-fill, minmax(min(240px, 100%), 1fr));
    gap: 16px;
  }
}
`,
});
