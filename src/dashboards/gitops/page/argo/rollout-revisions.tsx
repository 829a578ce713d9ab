/*
 * Shows the replica sets behind a rollout as a table, the highest revision first. The rows come
 * from an injected lookup by owner id, and each is labelled with the roles its pod template hash
 * plays in the rollout. The role logic is a plain function of the rollout and a hash, so it can be
 * tested without rendering.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { Rollout } from "#kube/kinds/argo/rollout.ts";
import {
  type ReplicaSet,
  replicaSetStoreInjectionToken,
} from "#kube/kinds/replica-set/replica-set.ts";
import { replicaSetsByOwnerIdForInjectionToken } from "#kube/kinds/replica-set/replica-sets-by-owner.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { KubeObjectAge } from "#resources/lists/page/kube-object-age.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

const getRevisionText = (replicaSet: ReplicaSet) =>
  replicaSet.metadata.annotations?.["rollout.argoproj.io/revision"] ?? "";

/**
 * Gives the sort a number, since text order would put revision "10" below "9".
 */
export const revisionOf = (replicaSet: ReplicaSet): number => Number(getRevisionText(replicaSet));

/**
 * Limits the dependency to the hash and strategy getters that decide a role.
 */
type RolloutWithHashes = Pick<
  Rollout,
  "getStableHash" | "getStrategyName" | "getActiveHash" | "getPreviewHash" | "getCurrentHash"
>;

/** The roles of the replica set with a hash in its rollout: "stable", "active" */
export const revisionRoles = (
  rollout: RolloutWithHashes,
  hash: string | undefined,
): readonly string[] => {
  // Guards the equality tests below: a missing label would otherwise equal a missing hash in the
  // rollout and earn a role.
  if (!hash) {
    return [];
  }

  const isStable = rollout.getStableHash() === hash;
  const isActive = rollout.getActiveHash() === hash;

  // The roles exclude each other in part: a hash that is active is not also called preview, and
  // one that is stable is not also called canary. A canary rollout that has finished, with stable
  // and current both "a", thus has "stable" alone.
  const others =
    rollout.getStrategyName() === "BlueGreen"
      ? [isActive && "active", !isActive && rollout.getPreviewHash() === hash && "preview"]
      : [!isStable && rollout.getCurrentHash() === hash && "canary"];

  return [isStable && "stable", ...others].filter((role) => role !== false);
};

/**
 * The roles are already joined into the text of the cell.
 */
type RevisionRow = { readonly replicaSet: ReplicaSet; readonly roles: string };

/**
 * Built per tab, since the link in the name column carries the tab's identity.
 */
export const revisionColumnsFor = (tab: ClusterTab): readonly DetailItemColumn<RevisionRow>[] => [
  {
    id: "revision",
    header: "#",
    size: 50,
    getSortValue: ({ replicaSet }) => revisionOf(replicaSet),
    renderValue: ({ replicaSet }) => getRevisionText(replicaSet),
  },
  {
    id: "name",
    header: "Name",
    size: 260,
    getSortValue: ({ replicaSet }) => replicaSet.getName(),
    renderValue: ({ replicaSet }) => <KubeObjectDetailsLink object={replicaSet} {...tab} />,
  },
  { id: "role", header: "Role", size: 110, renderValue: ({ roles }) => roles },
  {
    id: "images",
    header: "Images",
    renderValue: ({ replicaSet }) => replicaSet.getImages().join(", "),
  },
  {
    id: "pods",
    header: "Pods",
    size: 60,
    // Current over desired, so "2/3" means one pod is still to come.
    renderValue: ({ replicaSet }) => `${replicaSet.getCurrent()}/${replicaSet.getDesired()}`,
  },
  {
    id: "age",
    header: "Age",
    size: 60,
    // The minus sign makes ascending order run from youngest to oldest.
    getSortValue: ({ replicaSet }) => -replicaSet.getCreationTimestamp(),
    renderValue: ({ replicaSet }) => <KubeObjectAge object={replicaSet} />,
  },
];

/** The replica sets of a rollout, the newest first. */
export const RolloutRevisions = observer(({ object, ...tab }: DetailsProps<Rollout>) => {
  const getReplicaSets = useInject(replicaSetsByOwnerIdForInjectionToken, {
    clusterId: tab.clusterId,
  });
  // Needed for isComplete alone; the rows themselves come from the lookup above.
  const replicaSets = useInject(replicaSetStoreInjectionToken, { clusterId: tab.clusterId });
  const rows = getReplicaSets({ ownerId: object.getId(), namespace: object.getNs() ?? "" })
    .get()
    .toSorted((one, other) => revisionOf(other) - revisionOf(one))
    .map((replicaSet) => ({
      replicaSet,
      roles: revisionRoles(object, replicaSet.metadata.labels?.["rollouts-pod-template-hash"]).join(
        ", ",
      ),
    }));

  // An empty list is announced once the store is complete. Before that the component renders
  // nothing.
  if (rows.length === 0) {
    return replicaSets.isComplete && <NoItemsDetailItem>No revisions</NoItemsDetailItem>;
  }

  return (
    <DetailItemTable
      items={rows}
      columns={revisionColumnsFor(tab)}
      getRowId={({ replicaSet }) => replicaSet.getId()}
      primaryColumnId="images"
    />
  );
});
