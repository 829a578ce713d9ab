/*
 * Drops remembered selections of namespaces when their owner goes: those of a tab when it closes,
 * those of a cluster when its dock view is destroyed.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { forgetNamespacesOfClosedTabInjectionToken } from "#kube/namespaces/contracts.ts";
import { removeManyPersistedStatesInjectionToken } from "#storage/persisted-state/contracts.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";
import { onTabCloseInjectionToken } from "#workspace/main-view/contracts.ts";

export const forgetNamespacesOnTabCloseInjectable = getInjectable({
  id: "forget-namespaces-on-tab-close",
  injectionToken: onTabCloseInjectionToken,
  instantiate: (di) => {
    // The closed tab's id is a plain argument, so one function serves for all tabs.
    const forget = di.inject(forgetNamespacesOfClosedTabInjectionToken);

    return ({ id }) => forget(id);
  },
});

export const forgetNamespacesOfGoneClusterInjectable = getInjectable({
  id: "forget-namespaces-of-gone-cluster",
  injectionToken: onDockViewDestroyInjectionToken,
  // Here the cluster's id is part of the key that is injected, so the injection has to wait for
  // the call. The last parentheses do the removing.
  instantiate: (di) => (clusterId) =>
    di.inject(removeManyPersistedStatesInjectionToken, [
      "cluster",
      clusterId,
      "selected-namespaces",
    ])(),
});
