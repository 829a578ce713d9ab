import { getInjectableBunch } from "#core/container/bunch.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { getKindList, type KindListOptions } from "#resources/lists/page/kind-list.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import { getToolbarBunch } from "./toolbar.ts";

/**
 * The list of a kind with its toolbar, for kinds that are not built into Kubernetes:
 *
 *     export const gatewaysBunch = getKindView(gatewaysKindBunch, {
 *       columns: [["Addresses", 200, (gateway) => gateway.getAddressStrings()]],
 *     });
 */
export const getKindView = <Item extends KubeObject>(
  declared: DeclaredKind<Item>,
  {
    searchPlaceholder,
    ...options
  }: KindListOptions<Item> & { readonly searchPlaceholder?: string },
) => {
  const { kindClass } = declared;
  const list = getKindList(declared, { isOfAddOn: true, ...options });
  const tableId = list.kind;

  return getInjectableBunch({
    ...list,
    toolbar: getToolbarBunch({
      tableId,
      searchPlaceholder,
      isNamespaced: kindClass.namespaced,
    }),
    subscriptionErrors: getSubscriptionErrorsToolbarItemBunch({ tableId }),
  });
};
