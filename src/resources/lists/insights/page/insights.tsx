/*
 * Draws the short summaries that stand above a list, such as the number of items or how many are
 * ready. They share one frame that puts a label before the value and shows an ellipsis while the
 * value is undefined. The item count reads the list's own state through injection tokens, while
 * the others get their numbers as props. So a caller passes undefined for what isn't known yet,
 * and 0 only for a real zero.
 */
import { countBy } from "es-toolkit";
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { type ListPartProps, listConsumables } from "#resources/lists/page/list-tokens.ts";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { FeedbackIcon } from "#ui/components/icons/named-icons.tsx";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";

// Each sums up a list in a few words. What is not known yet shows as pending.

type OfTable = { readonly tableId: AnyTableKind };

/**
 * The test is for null and undefined, so a 0 is shown as a number and doesn't look pending.
 */
const Insight = ({ label, children }: { readonly label: string; readonly children: ReactNode }) => (
  <Div $flex={{ gap: "xs", verticalAlign: "center" }} $font={{ noWrap: true }}>
    <Span $color="textMuted">{label}</Span>
    {children ?? "…"}
  </Div>
);

export const ItemsCountInsight = observer(({ tableId, param }: ListPartProps) => {
  const { filteredItemsInjectionToken, isReadyInjectionToken } = listConsumables;
  const items = useInjectAsReactive(filteredItemsInjectionToken.for(tableId), param).get();
  const isReady = useInjectAsReactive(isReadyInjectionToken.for(tableId), param).get();
  const count = items?.get().length;

  // A count above 0 is shown even while the list is still loading. A 0 has to wait until the list
  // is ready, since before that it may only mean that nothing has arrived: 12 items show as 12 at
  // once, but 0 shows as pending first.
  return <Insight label="Items">{count || isReady?.get() ? count : undefined}</Insight>;
});

/**
 * The total alone isn't enough: as long as running is undefined the whole text is pending. With 3
 * running of 5 it reads "3 of 5".
 */
export const AvailabilityInsight = ({
  total,
  running,
}: OfTable & { readonly total: number; readonly running: number | undefined }) => (
  <Insight label="Ready">{running === undefined ? undefined : `${running} of ${total}`}</Insight>
);

export const StatusInsight = ({
  statuses,
  alwaysVisibleStatuses,
  statusTooltips,
}: OfTable & {
  /** That of each item. */
  readonly statuses: readonly string[] | undefined;
  /**
   * These are shown even if no item has them, with a count of 0, and they come first.
   */
  readonly alwaysVisibleStatuses: readonly string[];
  /**
   * Looked up by status. One without an entry has no tooltip.
   */
  readonly statusTooltips: Readonly<Record<string, string>>;
}) => {
  const counts = countBy(statuses ?? [], (status) => status);
  // The set drops duplicates and keeps the order of insertion. With "Running" always visible and
  // the statuses "Failed", "Running", "Failed", it shows Running 1 and then Failed 2. Undefined
  // statuses are counted as none here, but the check below still leaves the insight pending.
  const shown = [...new Set([...alwaysVisibleStatuses, ...Object.keys(counts)])];

  return (
    <Insight label="Status">
      {statuses &&
        shown.map((status) => (
          <Span key={status} $tooltip={statusTooltips[status]}>
            <StatusText status={status} /> {counts[status] ?? 0}
          </Span>
        ))}
    </Insight>
  );
};

export const NamespacesInsight = ({
  namespaces,
}: OfTable & { readonly namespaces: number | undefined }) => (
  <Insight label="Namespaces">{namespaces}</Insight>
);

/**
 * Only a number above 0 gets the warning color. Otherwise the value is passed on as it is, so 0
 * shows plainly and undefined shows as pending.
 */
export const WarningsInsight = ({
  warnings,
}: OfTable & { readonly warnings: number | undefined }) => (
  <Insight label="Warnings">
    {warnings ? <Span $color="warning">{warnings}</Span> : warnings}
  </Insight>
);

/**
 * Takes the props of the other insights but reads none of them, as the link is the same for every
 * table.
 */
export const RequestNewInsight = (_props: OfTable) => {
  const openLinkInBrowser = useInject(openLinkInBrowserInjectionToken);
  // Without this build setting there is nowhere to send the user, so no icon is drawn.
  const forum = useInject(buildSettingInjectionToken, "OSTREL_FORUM");

  return (
    forum && (
      <FeedbackIcon
        $size="m"
        $interactive
        // In the corner, so that it never takes a line for itself.
        $absolute
        $style={{ top: 6, right: 12 }}
        aria-label="Request an insight"
        $tooltip="Tell us in the forum what else you would like to see here"
        $onClick={() => openLinkInBrowser(forum)}
      />
    )
  );
};
