/*
 * Sets up the recent activity of Flux: a bunch whose events are chosen by API version, and a panel
 * that shows them with a filter for warnings. The component reads the count and the state of the
 * filter from the model, and the chip toggles it there.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { FilterChip } from "#ui/components/filters/filter-chip.tsx";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { getActivityBunch } from "../activity.ts";
import { ActivityPanel } from "../activity-panel.tsx";
import { fluxTelemetryName } from "./telemetry.ts";

/**
 * The pattern covers the whole group up to the slash. So "kustomize.toolkit.fluxcd.io/v1" and
 * "fluxcd.controlplane.io/v1" pass, while "apps/v1" and the core "v1" do not.
 */
export const fluxRecentActivity = getActivityBunch("flux-recent-activity", (apiVersion) =>
  /^(?:[a-z]+\.toolkit\.fluxcd\.io|fluxcd\.controlplane\.io)\//.test(apiVersion),
);

export const FluxRecentActivity = observer((tab: ClusterTab) => {
  const model = useInject(fluxRecentActivity.model, tab);
  const warningCount = model.warningCount.get();
  const isActive = model.warningsActive.get();

  return (
    <ActivityPanel
      {...tab}
      activity={fluxRecentActivity}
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
        // The last warning may vanish while all else is hidden.
        $disabled={warningCount === 0 && !isActive}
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
