import {
  computed,
  type IComputedValue,
  type IObservableValue,
  observable,
  runInAction,
} from "mobx";
import { observer } from "mobx-react";
import { type ReactNode, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Di } from "#core/container/di.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { eventKindBunch, type KubeEvent } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { showKubeDetailsPanelForRefInjectionToken } from "#resources/details/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { SearchInputContainer } from "#ui/components/search-bar/search-input-container.tsx";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { Div, P, Span } from "#ui/elements/elements.ts";
import { DashboardTable } from "./dashboard-table.tsx";
import { type FollowedKinds, followKinds } from "./followed-kinds.ts";
import { MissingKinds, Panel, PanelTitle } from "./panels.tsx";

type ActivityModel = Pick<FollowedKinds<never>, "areLoaded" | "missing"> & {
  /** The latest first. */
  readonly events: IComputedValue<readonly KubeEvent[]>;
  readonly hasNoEvents: IComputedValue<boolean>;
  /** In the view that the filter text gives. */
  readonly warningCount: IComputedValue<number>;
  readonly warningsActive: IObservableValue<boolean>;
  readonly searchText: IObservableValue<string>;
  readonly toggleWarnings: () => void;
  readonly openEvent: (event: KubeEvent) => unknown;
};

const getTime = (event: KubeEvent) =>
  event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? "";

/** What has lately happened to some objects of a cluster, as its events tell. */
export const createActivityModel = async (
  di: Di,
  { clusterId, tabId }: ClusterTab,
  isAbout: (apiVersion: string) => boolean,
): Promise<ActivityModel> => {
  const { items, areLoaded, missing } = await followKinds(di, clusterId, [eventKindBunch]);
  const openObject = await di.inject(showKubeDetailsPanelForRefInjectionToken, {
    clusterId,
    tabId,
  });
  const warningsActive = observable.box(false);
  const searchText = observable.box("");

  const all = computed(() =>
    items
      .get()
      .filter(({ involvedObject }) => isAbout(involvedObject.apiVersion ?? ""))
      .toSorted((one, other) => getTime(other).localeCompare(getTime(one))),
  );
  const found = computed(() => {
    const wanted = searchText.get().trim().toLowerCase();

    return all
      .get()
      .filter(({ involvedObject: { kind = "", namespace = "", name = "" } }) =>
        [kind, namespace, name].some((text) => text.toLowerCase().includes(wanted)),
      );
  });

  return {
    areLoaded,
    missing,
    events: computed(() =>
      warningsActive.get() ? found.get().filter((event) => event.isWarning()) : found.get(),
    ),
    hasNoEvents: computed(() => all.get().length === 0),
    warningCount: computed(() => found.get().filter((event) => event.isWarning()).length),
    warningsActive,
    searchText,
    toggleWarnings: () => runInAction(() => warningsActive.set(!warningsActive.get())),
    openEvent: ({ involvedObject: { name = "", ...reference } }) =>
      openObject({ ...reference, name }),
  };
};

type Props = ClusterTab & {
  readonly model: ActivityModel;
  readonly tableId: TableKind<KubeEvent>;
  readonly emptyText: string;
  readonly emptyFilterText: string;
  readonly telemetryName: string;
  /** Beside the filter. */
  readonly children?: ReactNode;
};

/** Recent events. */
export const ActivityPanel = observer(
  ({
    clusterId,
    tabId,
    model,
    tableId,
    emptyText,
    emptyFilterText,
    telemetryName,
    children,
  }: Props) => {
    const tellTelemetry = useInject(tellTelemetryInjectionToken);
    const count = model.events.get().length;
    const isFiltering = model.searchText.get().trim() !== "";
    const missing = model.missing.get();
    const hasNoEvents = model.hasNoEvents.get();
    const isKnown = model.areLoaded.get() && missing.length === 0;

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
          <DashboardTable
            tableId={tableId}
            scope={{ clusterId, tabId }}
            onRowClick={model.openEvent}
          />
        )}
        {count === 0 && !hasNoEvents && <P>{emptyFilterText}</P>}
        {hasNoEvents && isKnown && <P>{emptyText}</P>}
        {hasNoEvents && !model.areLoaded.get() && <Spinner $size="m" />}
        <MissingKinds missing={missing} />
      </Panel>
    );
  },
);
