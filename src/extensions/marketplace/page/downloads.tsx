/*
 * Fetches download counts of extensions and shows them as a short total with a graph on hover. The
 * counts come from a service whose address is a build setting; without it, or when a request
 * fails, the yearly counts are undefined and the total is not drawn. Total and graph read the same
 * value, kept by extension name, so the graph needs no request of its own. The weekly counts by
 * version are a separate value with an empty object as their fallback.
 */
import { sumBy } from "es-toolkit";
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  dropDownMenu,
  getDropDownMenuItemInjectableBunch,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DownloadIcon } from "#ui/components/icons/named-icons.tsx";
import { ClickableDiv, Div, Span } from "#ui/elements/elements.ts";
import {
  type PublicExtensionRequest,
  publicExtensionDownloadsGraphMenuKind,
} from "../contracts.ts";

type DownloadsOfDay = { readonly day: string; readonly downloads: number };

/** The downloads of the last year, or nothing where nobody counts them. */
export const downloadsOfPublicExtensionInjectable = getInjectable({
  id: "downloads-of-public-extension",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string) => {
    // An empty setting means that no request is made at all.
    const service = di.inject(buildSettingInjectionToken, "OSTREL_NPM_DOWNLOADS");

    const fetchDays = async (): Promise<readonly DownloadsOfDay[] | undefined> => {
      const response = service
        ? await di.inject(fetchInjectionToken)(`${service}/downloads/range/last-year/${name}`)
        : undefined;
      const answer = response?.isOk ? await response.value.json() : undefined;
      // Object turns undefined and null into an empty object, so an answer of an unexpected shape
      // leaves downloads undefined instead of throwing.
      const { downloads } = Object(answer?.isOk ? answer.value : undefined);

      // A count that is missing or no number becomes 0, so a single odd entry can't turn the whole
      // sum into NaN.
      return Array.isArray(downloads)
        ? downloads.map((entry) => ({
            day: String(Object(entry).day),
            downloads: Number(Object(entry).downloads) || 0,
          }))
        : undefined;
    };

    return asyncComputed({ getValueFromObservedPromise: fetchDays }).value;
  },
});

/** The downloads of the last week, by version. */
export const weeklyDownloadsOfVersionsInjectable = getInjectable({
  id: "weekly-downloads-of-public-extension-versions",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string) => {
    const service = di.inject(buildSettingInjectionToken, "OSTREL_NPM_DOWNLOADS");

    const fetchVersions = async (): Promise<Readonly<Record<string, unknown>>> => {
      const response = service
        ? await di.inject(fetchInjectionToken)(
            `${service}/versions/${encodeURIComponent(name)}/last-week`,
          )
        : undefined;
      const answer = response?.isOk ? await response.value.json() : undefined;

      // Whatever is missing on the way, the result is an object. The values are not checked, hence
      // their unknown type.
      return Object(Object(answer?.isOk ? answer.value : undefined).downloads);
    };

    // Starting with an empty object spares readers a separate case for loading; they just find no
    // count for a version.
    return asyncComputed({ getValueFromObservedPromise: fetchVersions, valueWhenPending: {} })
      .value;
  },
});

/**
 * Shortens counts to at most one decimal: 1234 becomes 1.2K and 1500000 becomes 1.5M.
 */
export const formatCount = (count: number): string =>
  new Intl.NumberFormat("en", { notation: "compact", maximumFractionDigits: 1 }).format(count);

/** Takes no room where nobody counts them. Resting on it shows how they went. */
export const TotalDownloads = getInjectableComponent<PublicExtensionRequest>({
  id: "total-downloads",
  Component: observer(({ name, uiOrigin }) => {
    // Undefined while loading as well as when there are no counts, and either way nothing is
    // drawn. An empty list still draws a total of 0.
    const days = useInject(downloadsOfPublicExtensionInjectable, name).get();

    return (
      days && (
        <ClickableDiv
          $anchor
          $flex={{ verticalAlign: "center", gap: "xxs" }}
          $flexChild="fixed"
          $dropDownMenu={dropDownMenu(publicExtensionDownloadsGraphMenuKind, {
            openOn: "hover",
            data: { name, uiOrigin },
          })}
        >
          {formatCount(sumBy(days, ({ downloads }) => downloads))}
          <DownloadIcon $size="m" />
        </ClickableDiv>
      )
    );
  }),
});

/**
 * Shared by the svg element and the calculation of its points, so the line fits the picture.
 */
const width = 280;
const height = 80;

const getLine = (weeks: readonly number[]) => {
  // At least 1, because weeks without a single download would otherwise divide by zero.
  const highest = Math.max(...weeks, 1);

  // The svg axis points down, so counts are subtracted from the bottom, with 2 pixels kept free
  // above and below for the stroke. The weeks 0, 50 and 100 give "0,78 140,40 280,2". A single
  // week divides by 1 and lands at the left edge.
  return weeks
    .map(
      (count, index) =>
        `${(index * width) / Math.max(weeks.length - 1, 1)},${height - 2 - (count / highest) * (height - 4)}`,
    )
    .join(" ");
};

const DownloadsGraph = observer(({ data: { name } }: { readonly data: PublicExtensionRequest }) => {
  // Normally loaded already, since the menu opens from the total. The empty list covers the type
  // and gives an empty line.
  const days = useInject(downloadsOfPublicExtensionInjectable, name).get() ?? [];
  // Only full weeks count, starting from the first day: 365 days make 52 weeks, and the last day
  // is left over. A partial week would look like a sudden drop at the end.
  const weeks = Array.from({ length: Math.floor(days.length / 7) }, (_, week) =>
    sumBy(days.slice(week * 7, week * 7 + 7), ({ downloads }) => downloads),
  );

  return (
    <Div
      role="menuitem"
      $flex={{ direction: "vertical", gap: "xs" }}
      $padding="s"
      $font={{ size: "xs" }}
    >
      <Span $color="textHighlight">Downloads a week, over the last year</Span>
      <svg width={width} height={height} role="img" aria-label="Downloads a week">
        <polyline
          points={getLine(weeks)}
          fill="none"
          stroke="var(--primary)"
          strokeWidth={2}
          strokeLinejoin="round"
        />
      </svg>
      <Div $flex={{ horizontalAlign: "space-between" }}>
        <span>{days[0]?.day}</span>
        <span>{weeks.length > 0 && `last week: ${formatCount(weeks.at(-1) ?? 0)}`}</span>
      </Div>
    </Div>
  );
});

/**
 * Puts the graph into the menu that TotalDownloads opens, which is linked to it by the kind alone.
 */
export const downloadsGraphMenuItemBunch = getDropDownMenuItemInjectableBunch({
  id: "downloads-graph-of-public-extension",
  kind: publicExtensionDownloadsGraphMenuKind,
  Component: DownloadsGraph,
});
