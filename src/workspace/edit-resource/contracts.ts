import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";

/** The type that such tabs have in the dock. Each has a `ResourceToEdit` as its input. */
export const editResourceDockTabType = "edit-resource";

export type ResourceToEdit = {
  readonly clusterId: string;
  readonly kind: string;
  readonly name: string;
  readonly selfLink: string;
};

/** Opens a new tab with an object's YAML in the dock. Nothing changes in the cluster until the user saves. */
export const showEditResourceTabInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(resource: ResourceToEdit) => Promise<DockTabProps>>
>({ id: "show-edit-resource-tab", cardinality: "one" })();

/** The text of such a tab, or nothing until it has one. */
export const getEditResourceContentInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tabId: string) => IComputedValue<string | undefined>>
>({ id: "get-edit-resource-content", cardinality: "one" })();

/** Changes the text of such a tab as if the user had typed it. */
export const setEditResourceContentInjectionToken = getInjectionToken2<
  (dockId: string) => Promise<(tabId: string, text: string) => Promise<void>>
>({ id: "set-edit-resource-content", cardinality: "one" })();
