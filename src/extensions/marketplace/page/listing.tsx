/*
 * Shows the marketplace's list with its filter chips. What the search has found passes through two
 * stages: the organization's rules take out what may not be shown, then `narrowListingsInjectable`
 * applies the text, the chips and the licenses and sorts the rest. The chips and the list don't
 * know each other; they share the filter state, and as observers they render again when it
 * changes. At the end the list is cut to a fixed number of cards.
 */
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { FilterChip } from "#ui/components/filters/filter-chip.tsx";
import { MultiSelectDropDown } from "#ui/components/filters/multi-select-drop-down.tsx";
import { RefreshIcon, ShareIcon, StarIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ToolbarSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { isByMakersInjectable, PublicExtensionCard } from "./card.tsx";
import {
  comparators,
  matchesText,
  publicExtensionFiltersInjectable,
  sortKeys,
  sortLabels,
} from "./filters.ts";
import { installedPublicExtensionListInjectable } from "./installed-list.ts";
import {
  allInstalledExtensionRecordsInjectable,
  openPublishLocalExtensionModalInjectable,
} from "./publish-local.tsx";
import { publicExtensionSearchInjectable, publicExtensionSearchTextInjectable } from "./search.ts";
import {
  publicExtensionActionStateInjectable,
  publicExtensionUpdatesInjectable,
} from "./updates.ts";

/**
 * Limits the cards that are drawn, not what is searched or counted. With 75 matches, 60 cards
 * appear under "Showing 60 of 75 extensions".
 */
const displayCap = 60;

type OnDetails = { readonly onDetails: (listing: Listing) => unknown };

/** The part of the marketplace that the filters leave, in its order. To be read reactively. */
export const narrowListingsInjectable = make("narrow-public-extension-listings", async (di) => {
  const filters = di.inject(publicExtensionFiltersInjectable);
  const { text } = di.inject(publicExtensionSearchTextInjectable);
  // This and the installed list are awaited once, here, so that the function returned below can
  // work synchronously during a render.
  const getActionState = await di.inject(publicExtensionActionStateInjectable);
  const installed = await di.inject(installedPublicExtensionListInjectable);
  const { availabilities } = di.inject(publicExtensionUpdatesInjectable);
  const isByMakers = di.inject(isByMakersInjectable);

  // The observables are read in here, on each call, and not when the function is made. An observer
  // that calls it thus follows the text, chips, licenses and installed extensions; moving these
  // reads out would freeze them at their first values.
  return (listings: readonly Listing[]): readonly Listing[] => {
    const { installableOnly, installedOnly, updatesOnly, byOstrelOnly } = filters.flags;
    const { licenses } = filters;
    // Made once per call, so that the check of each listing is a lookup rather than a walk through
    // the installed list.
    const installedNames = new Set(installed.get().map(({ name }) => name));

    // A filter that is off lets everything pass, and those that are on must all agree: with
    // Installed and Updates both active, a listing has to be installed and have an update
    // available. No chosen license means any license.
    return listings
      .filter(
        (listing) =>
          matchesText(listing, text.get()) &&
          (!installableOnly || getActionState(listing.name).kind === "install") &&
          (!installedOnly || installedNames.has(listing.name)) &&
          (!updatesOnly || availabilities.get().has(listing.name)) &&
          (!byOstrelOnly || isByMakers(listing)) &&
          (licenses.size === 0 || licenses.has(listing.license ?? "")),
      )
      .toSorted(comparators[filters.sortBy.get()]);
  };
});

export const PublishEntry = getInjectableComponent({
  id: "publish-entry-of-marketplace",
  PlaceholderComponent: () => null,
  Component: observer(() => {
    const { publishingAllowed } = useInject(extensionGovernanceInjectionToken);
    const openModal = useInject(openPublishLocalExtensionModalInjectable);
    // One local extension that can be published is enough for the offer. The organization's
    // permission is asked separately below, and without it nothing is shown either.
    const isOffered = useInject(allInstalledExtensionRecordsInjectable)
      .get()
      .some(({ origin, publish }) => origin === "Local" && publish);

    return (
      isOffered &&
      publishingAllowed.get() && (
        <Div $flex={{ verticalAlign: "center", gap: "s" }}>
          <span>You have made an extension yourself?</span>
          <PlainButton Icon={ShareIcon} $onClick={() => void openModal()}>
            Publish it
          </PlainButton>
        </Div>
      )
    );
  }),
});

/**
 * The comparison yields false for zero, which React leaves out. A bare `count &&` would print "0"
 * on the page.
 */
const KeptOut = ({ count }: { readonly count: number }) =>
  count > 0 && (
    <P>
      {count === 1 ? "1 extension is" : `${count} extensions are`} not shown, as your organization
      does not allow {count === 1 ? "it" : "them"}.
    </P>
  );

/** The cards of all extensions that the filters leave. */
export const PublicExtensionListing = getInjectableComponent<OnDetails>({
  id: "public-extension-listing",
  PlaceholderComponent: () => <Spinner $size="xl" />,
  Component: observer(({ onDetails }) => {
    const search = useInject(publicExtensionSearchInjectable);
    const { permissionFor, isBlacklisted } = useInject(extensionGovernanceInjectionToken);
    const narrow = useInject(narrowListingsInjectable);
    const found = search.value.get();

    // No answer of the search has arrived yet, which is different from an answer that is an error
    // or an empty list.
    if (!found) {
      return (
        <InfoPanel>
          <Spinner $size="xl" />
        </InfoPanel>
      );
    }

    // The technical error goes into the tooltip, while the text stays general. Retry is disabled
    // while a search is pending, so that clicks don't pile up requests.
    if (!found.isOk) {
      return (
        <InfoPanel>
          <P $tooltip={found.error}>
            Could not reach the npm registry. Check your network connection and try again.
          </P>
          <PrimaryButton
            Icon={RefreshIcon}
            $enabled={!search.pending.get()}
            $onClick={() => search.refresh()}
          >
            Retry
          </PrimaryButton>
        </InfoPanel>
      );
    }

    // Blacklisted extensions go first and without a word, so they are not part of the count that
    // `KeptOut` shows. With 100 found, 3 blacklisted and 7 others not permitted, 97 are known, 90
    // are permitted, and the page says that 7 are not shown.
    const known = found.value.filter(({ name }) => !isBlacklisted(name).get());
    const permitted = known.filter(({ name }) => permissionFor(name).get().permitted);
    // Narrowing comes after the count of those kept out, so chips and licenses don't alter that
    // number.
    const matching = narrow(permitted);

    // The two texts for an empty list exclude each other: the first means that there is nothing to
    // choose from, the second that the filters have left nothing of what there is.
    return (
      <Div $flex={{ direction: "vertical", gap: "m" }}>
        <PublishEntry />
        <KeptOut count={known.length - permitted.length} />
        {permitted.length === 0 && (
          <P>
            No public extensions found. A recently published one appears once npm lists it, in a few
            minutes.
          </P>
        )}
        {permitted.length > 0 && matching.length === 0 && (
          <P>No public extensions match your search and filters.</P>
        )}
        {matching.length > displayCap && (
          <P>
            Showing {displayCap} of {matching.length} extensions. Type or filter to narrow the list.
          </P>
        )}
        <div className="cards">
          {matching.slice(0, displayCap).map((listing) => (
            <PublicExtensionCard key={listing.name} listing={listing} onDetails={onDetails} />
          ))}
        </div>
      </Div>
    );
  }),
});

const SortAndLicenses = observer(() => {
  // Taken from everything found rather than from the narrowed list. Otherwise choosing one license
  // would remove the others from the options.
  const found = useInject(publicExtensionSearchInjectable).value.get();
  const { sortBy, setSortBy, licenses, toggleLicense } = useInject(
    publicExtensionFiltersInjectable,
  );
  // An empty array in `flatMap` adds nothing, so listings without a license drop out, and the set
  // removes repetitions. "MIT", none, "MIT" and "Apache-2.0" become "Apache-2.0" and "MIT".
  const all = found?.isOk
    ? [...new Set(found.value.flatMap(({ license }) => license ?? []))].sort()
    : [];

  return (
    all.length > 0 && (
      <>
        <MultiSelectDropDown
          allLabel="Any license"
          options={all.map((license) => ({ id: license, label: license }))}
          selected={[...licenses]}
          onChange={(selected) => {
            // The drop-down reports its whole new selection, but the filters can just toggle one
            // license at a time. So those whose state differs are toggled: with MIT chosen and MIT
            // and ISC reported, MIT is left alone and ISC is switched on. Toggling every reported
            // one would switch MIT off.
            for (const license of all) {
              if (selected.includes(license) !== licenses.has(license)) {
                toggleLicense(license);
              }
            }
          }}
        />
        <ToolbarSelect
          aria-label="Sort by"
          options={sortKeys.map((value) => ({ value, label: sortLabels[value] }))}
          value={sortBy.get()}
          onChange={(choice) => choice && setSortBy(choice.value)}
        />
      </>
    )
  );
});

export const PublicExtensionFilterChips = getInjectableComponent({
  id: "public-extension-filter-chips",
  Component: observer(() => {
    const filters = useInject(publicExtensionFiltersInjectable);
    // A build whose setting is empty gets no chip for the makers' own extensions.
    const hasMakers = useInject(buildSettingInjectionToken, "OSTREL_MAKER_EMAIL_DOMAIN") !== "";
    const { installableOnly, installedOnly, updatesOnly, byOstrelOnly } = filters.flags;

    // "All extensions" is no filter of its own: it is active while nothing is narrowed, and a
    // click resets the others. The remaining chips are independent toggles and can be combined.
    return (
      <Div $flex={{ verticalAlign: "center", gap: "xs", wrap: true }}>
        <FilterChip active={!filters.isNarrowed.get()} $onClick={filters.reset}>
          All extensions
        </FilterChip>
        {hasMakers && (
          <FilterChip
            active={byOstrelOnly}
            $tooltip="Only those that the makers of Ostrel publish themselves"
            $onClick={filters.toggleByOstrelOnly}
          >
            <StarIcon $size="s" />
            By Ostrel
          </FilterChip>
        )}
        <FilterChip active={installableOnly} $onClick={filters.toggleInstallableOnly}>
          Installable
        </FilterChip>
        <FilterChip active={installedOnly} $onClick={filters.toggleInstalledOnly}>
          Installed
        </FilterChip>
        <FilterChip active={updatesOnly} $onClick={filters.toggleUpdatesOnly}>
          Updates
        </FilterChip>
        <Div $flexChild />
        <SortAndLicenses />
      </Div>
    );
  }),
});
