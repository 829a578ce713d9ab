import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";

export type CreateResourceOptions = {
  /** The kind whose template the tab starts with: "Pod". */
  readonly startingTemplate?: string;
  /** What the tab starts with, for the user to review and save. */
  readonly text?: string;
};

/** Opens a tab for writing new objects in the cluster's dock: `di.inject(token, clusterId)(options)` */
export const showCreateResourceTabInjectionToken = getInjectionToken2<
  (clusterId: string) => (options?: CreateResourceOptions) => Promise<DockTabProps>
>({ id: "show-create-resource-tab", cardinality: "one" })();
