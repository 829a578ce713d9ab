/*
 * Shows the overview page of a cluster above the dock: the given cluster id and the overview path
 * go to the function that shows ephemeral tabs, and the promise resolves after it has.
 */
import { provide } from "#core/container/injectable.ts";
import { clusterOverviewPath } from "#kube/clusters/entities/contracts.ts";
import { showPageOfClusterInjectionToken } from "#workspace/dock/contracts.ts";
import { showEphemeralTabInjectionToken } from "../contracts.ts";

export const showOverviewAboveDockInjectable = provide(
  showPageOfClusterInjectionToken,
  (di) => async (clusterId) => {
    const showTab = await di.inject(showEphemeralTabInjectionToken);
    await showTab({ clusterId, resource: clusterOverviewPath });
  },
);
