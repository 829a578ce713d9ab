/*
 * Sums up the health of Argo objects in one cluster tab as a single banner. The status awaits the
 * object list and the attention model once, then stays a computed value, so the banner follows
 * later changes in either. Rows that need attention win, and the first of them lends its look and
 * text. Without such rows the shared fallback for a model without trouble decides.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { argoCdResources } from "#dashboards/gitops/contracts.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { getHealthWithoutTrouble, HealthBanner, type HealthStatus } from "../panels.tsx";
import { argoObjectsInjectable } from "./argo-objects.ts";
import { argoNeedsAttention } from "./attention.tsx";
import { getLookOf } from "./looks.ts";
import { OpenArgoCdButton } from "./open-argo-cd.tsx";

export const argoHealthStatusInjectable = getInjectable({
  id: "argo-health-status",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab: ClusterTab) => {
    const { items } = await di.inject(argoObjectsInjectable, tab.clusterId);
    const model = await di.inject(argoNeedsAttention.model, tab);

    return computed((): HealthStatus => {
      const rows = model.visibleItems.get();
      // The order of the model's rows decides which object speaks for the rest. With 3 rows among
      // 12 items the label reads "3 of 12 need attention".
      const [worst] = rows;

      if (worst) {
        const { Icon, color } = getLookOf(worst.sync, worst.health);

        return {
          key: "needs-attention",
          label: `${rows.length} of ${items.get().length} ${rows.length === 1 ? "needs" : "need"} attention`,
          detail: `${worst.kind} ${worst.name}: ${worst.message || worst.health}`,
          color,
          Icon,
        };
      }

      return getHealthWithoutTrouble(model, "Everything is as its source wants it");
    });
  },
});

export const ArgoHealthBanner = observer((tab: ClusterTab) => {
  const status = useInject(argoHealthStatusInjectable, tab).get();
  const known = useInject(clusterKnownResourcesInjectionToken, tab.clusterId);

  // The button depends on the cluster knowing at least one Argo CD resource, so a cluster with
  // other Argo kinds alone gets the banner without it.
  return (
    <HealthBanner status={status}>
      {argoCdResources.some((resource) => known.has(resource)) && (
        <OpenArgoCdButton clusterId={tab.clusterId} />
      )}
    </HealthBanner>
  );
});
