import { clusterOverviewNavigationTargetKind } from "#catalog/clusters/contracts.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { clusterOverviewPath } from "#kube/clusters/entities/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";
import { showEphemeralTabInjectionToken } from "../contracts.ts";

export const clusterOverviewNavigation = getNavigationTargetInjectableBunch({
  kind: clusterOverviewNavigationTargetKind,
  preconditions: [
    {
      consumptions: [connectClusterInjectionToken],
      instantiate:
        (di) =>
        () =>
        ({ clusterId }) =>
          di.inject(connectClusterInjectionToken)(clusterId),
    },
  ],
  navigate: {
    consumptions: [showEphemeralTabInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId }) => {
        const showTab = await di.inject(showEphemeralTabInjectionToken)();
        await showTab({ clusterId, resource: clusterOverviewPath });
      },
  },
  describe: () => "Cluster Overview",
});
