/*
 * Builds the toolbar items of one table as a single bunch, each bound to the same table id. Both
 * getKindView and registerKubeResourceView use it, and the former adds the item for subscription
 * errors itself.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getNamespaceSelectToolbarItemBunch } from "#resources/lists/toolbar/page/namespace-item.tsx";
import { getKubeObjectSearchToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";
import type { TableKind } from "#ui/components/table/contracts.ts";

/** The toolbar above the list of a kind. */
export const getToolbarBunch = ({
  tableId,
  searchPlaceholder,
  isNamespaced,
}: {
  readonly tableId: TableKind<KubeObject>;
  /**
   * Passed on as it is; only registerKubeResourceView fills in a default text.
   */
  readonly searchPlaceholder?: string | undefined;
  /**
   * When false, the spread adds nothing and the bunch has no "namespaces" key.
   */
  readonly isNamespaced: boolean;
}) =>
  getInjectableBunch({
    search: getKubeObjectSearchToolbarItemBunch({ tableId, placeholder: searchPlaceholder }),
    count: getItemCountToolbarItemBunch({ tableId }),
    export: getExportToolbarItemBunch({ tableId }),
    ...(isNamespaced && { namespaces: getNamespaceSelectToolbarItemBunch({ tableId }) }),
  });
