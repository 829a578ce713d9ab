import { getComputedChannel } from "#core/messaging/contracts.ts";
import type { ContributedEntity } from "#kube/entities/contracts.ts";

// The application window tells main which clusters its features have found.

export const clusterSourceMaintenanceChannel = getComputedChannel<
  readonly { readonly id: string; readonly name: string }[]
>("cluster-source-maintenance");

/** The argument is the id of a source. */
export const clusterMaintenanceChannel = getComputedChannel<readonly ContributedEntity[], string>(
  "cluster-maintenance",
);
