import { aiContextInjectionToken } from "#core/ai-chat/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ClusterContextSpec,
  clusterEntityKind,
  isKubernetesClusterContext,
} from "#kube/clusters/entities/contracts.ts";
import { requestEntitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import { selectedClusterTabInjectionToken } from "#resources/tabs/contracts.ts";

// What the assistant learns about clusters in clouds

/** The catalog's record of a cluster, by its id. A cloud adds to it where the cluster is. */
export const requestClusterSpec = async (
  di: Di,
  clusterId: string,
): Promise<ClusterContextSpec | undefined> => {
  const clusters = await di.inject(requestEntitiesWithKindInjectionToken)(clusterEntityKind);

  return clusters
    .filter(isKubernetesClusterContext)
    .find(({ metadata }) => metadata.id === clusterId)?.spec;
};

/** Tells the assistant about a cloud while the tab in front shows a cluster of its distribution. */
export const getCloudAiContextInjectable = ({
  id,
  distribution,
  describe,
}: {
  readonly id: string;
  /** "eks" */
  readonly distribution: string;
  /** Gives lines. */
  readonly describe: (di: Di, clusterId: string) => Promise<readonly string[]>;
}) =>
  getInjectable({
    id,
    injectionToken: aiContextInjectionToken,
    instantiate: (di) => ({
      getContextText: async () => {
        const selectedTab = await di.inject(selectedClusterTabInjectionToken);
        const clusterId = selectedTab.get()?.clusterId;

        return clusterId &&
          di.inject(clusterMetadataInjectionToken, clusterId).get("distribution") === distribution
          ? (await describe(di, clusterId)).join("\n")
          : undefined;
      },
    }),
  });
