/*
 * Draws a panel of events with a filter above a table, and picks what stands in place of the table
 * when there are no rows. Everything shown is read from the model of the given activity, which is
 * looked up by cluster tab. The component is an observer, so typing in the filter or the arrival
 * of events draws it again.
 */
import { observer } from "mobx-react";
import { type ReactNode, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SearchInputContainer } from "#ui/components/search-bar/search-input-container.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import type { ActivityBunch } from "./activity.ts";
import { DashboardTable } from "./dashboard-table.tsx";
import { MissingKinds, Panel, PanelTitle } from "./panels.tsx";

type Props = ClusterTab & {
  readonly activity: ActivityBunch;
  readonly emptyText: string;
  readonly emptyFilterText: string;
  readonly telemetryName: string;
  /** Beside the filter. */
  readonly children?: ReactNode;
};

/** Recent events. */
export const ActivityPanel = observer(
  ({ activity, emptyText, emptyFilterText, telemetryName, children, ...tab }: Props) => {
    const model = useInject(activity.model, tab);
    const tellTelemetry = useInject(tellTelemetryInjectionToken);
    // Counts what is left after both the text filter and the warnings switch.
    const count = model.visibleItems.get().length;
    const isFiltering = model.searchText.get().trim() !== "";
    const missing = model.missing.get();
    // Looks at the events before filtering, which tells "nothing happened" from "nothing matches".
    const hasNoEvents = model.hasNoEvents.get();
    // The empty text is a claim about the cluster, so it waits until loading is done and no kind
    // is missing. Otherwise the spinner or the list of missing kinds speaks instead.
    const isKnown = model.areLoaded.get() && missing.length === 0;

    // Depends on the boolean rather than the text, so typing "a" and then "ab" tells once.
    // Clearing the field and typing again tells a second time.
    useEffect(() => {
      if (isFiltering) {
        tellTelemetry({
          name: telemetryName,
          action: "recent-activity-filter",
          userInteraction: true,
        });
      }
    }, [isFiltering]);

    return (
      <Panel $flexChild="shrinkable" $overflow="hidden">
        <Div $flex={{ horizontalAlign: "space-between", verticalAlign: "center" }}>
          <PanelTitle count={count}>Recent activity</PanelTitle>
          <Span
            $font={{ size: "xs" }}
            $color="textMuted"
            $tooltip="Kubernetes events expire after about an hour, so this shows recent activity, not full history."
          >
            last ~1h
          </Span>
        </Div>
        <Div $flex={{ gap: "s", verticalAlign: "center" }}>
          <SearchInputContainer
            searchText={model.searchText}
            placeholder="Filter by kind, namespace or name…"
            $className="DashboardFilter"
          />
          {children}
        </Div>
        {count > 0 && (
          <DashboardTable tableId={activity.list.kind} scope={tab} onRowClick={model.openEvent} />
        )}
        {count === 0 && !hasNoEvents && <P>{emptyFilterText}</P>}
        {hasNoEvents && isKnown && <P>{emptyText}</P>}
        {hasNoEvents && !model.areLoaded.get() && <Spinner $size="m" />}
        <MissingKinds missing={missing} />
      </Panel>
    );
  },
);
