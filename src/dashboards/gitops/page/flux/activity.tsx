import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeEvent } from "#kube/kinds/event/event.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { FilterChip } from "#ui/components/filters/filter-chip.tsx";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { ActivityPanel, createActivityModel } from "../activity-panel.tsx";
import { eventColumns } from "../event-columns.tsx";
import { fluxTelemetryName } from "./telemetry.ts";

const isOfFlux = (apiVersion: string) =>
  /^(?:[a-z]+\.toolkit\.fluxcd\.io|fluxcd\.controlplane\.io)\//.test(apiVersion);

export const fluxRecentActivityInjectable = getInjectable({
  id: "flux-recent-activity",
  lifecycle: clusterTabLifecycle,
  instantiate: (di, tab: ClusterTab) => createActivityModel(di, tab, isOfFlux),
});

export const fluxRecentActivityBunch = getItemListBunch<KubeEvent, ClusterTab>({
  id: "flux-recent-activity",
  items: async (di, tab) => (await di.inject(fluxRecentActivityInjectable, tab)).events,
  getRowId: ({ selfLink }) => selfLink,
  lifecycle: clusterTabLifecycle,
});

export const fluxRecentActivityColumns = getInjectable({
  id: "flux-recent-activity-columns",
  injectionToken: fluxRecentActivityBunch.contributables.columnsInjectionToken,
  instantiate: () => eventColumns,
});

export const FluxRecentActivity = observer((tab: ClusterTab) => {
  const model = useInject(fluxRecentActivityInjectable, tab);
  const warningCount = model.warningCount.get();
  const isActive = model.warningsActive.get();

  return (
    <ActivityPanel
      {...tab}
      model={model}
      tableId={fluxRecentActivityBunch.kind}
      emptyText="No recent Flux events."
      emptyFilterText="No events match the current filters."
      telemetryName={fluxTelemetryName}
    >
      <FilterChip
        active={isActive}
        {...(isActive && {
          $color: "warning",
          $border: { width: "xxs", radius: "full", color: "warning" },
        })}
        $disabled={warningCount === 0}
        $tooltip={
          warningCount === 0 ? "No warning events in the current view." : "Show only warnings"
        }
        $onClick={model.toggleWarnings}
      >
        <WarningIcon $size="m" /> Warnings ({warningCount})
      </FilterChip>
    </ActivityPanel>
  );
});
