import { getInjectableBunch } from "#core/container/bunch.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { getKubeResourceName } from "#kube/kind-registry/display-names/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import { getColumnsOfKind } from "#resources/lists/page/common-columns.tsx";
import type { KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import { getShowKubeResourceTabBunch } from "#resources/tabs/contracts.ts";
import { registerKubeResourceView } from "./kube-resource-view.tsx";

type Options<Item extends KubeObject> = {
  readonly id: string;
  readonly kindClass: {
    readonly kind: string;
    readonly apiBase: string;
    readonly namespaced: boolean;
  };
  readonly storeInjectionToken: InjectionToken<
    MaybePromise<BaseKubeObjectStore<Item>>,
    StoreParameter
  >;
  /** For `getColumnsOfKind`. */
  readonly columns: readonly KindColumn<Item>[];
  /** Drivers and controllers make these, so users can't add any. */
  readonly isMadeByCluster?: boolean;
};

/**
 * Declares all that the list of a kind needs, and how to get there:
 *
 *     export const { bunch: gatewaysBunch, tableId: gatewaysTableId } = getKindView({
 *       id: gatewaysTableKind,
 *       kindClass: Gateway,
 *       storeInjectionToken: gatewaysKindBunch.storeInjectionToken,
 *       columns: [["Addresses", 200, (gateway) => gateway.getAddressStrings()]],
 *     });
 */
export const getKindView = <Item extends KubeObject>({
  id,
  kindClass: { kind, apiBase, namespaced },
  storeInjectionToken,
  columns,
  isMadeByCluster = false,
}: Options<Item>) => {
  const resource = toResourcePath(apiBase) ?? "";
  const view = registerKubeResourceView<Item>({
    id,
    apiString: resource,
    searchPlaceholder: `Search ${getKubeResourceName(resource)}…`,
    namespaced,
    storeFor: (di, tab) => di.inject(storeInjectionToken, tab),
    columns: getColumnsOfKind(namespaced, columns).map((column, index) => ({
      orderNumber: 10 * (index + 1),
      ...column,
    })),
    ...(!isMadeByCluster && { newObject: { kind } }),
  });
  const showTabBunch = getShowKubeResourceTabBunch({ kind: getKubeResourceKind(kind), resource });

  return {
    ...view,
    bunch: getInjectableBunch({
      ...view.bunch,
      subscriptionErrorsBunch: getSubscriptionErrorsToolbarItemBunch({ tableId: view.tableId }),
    }),
    showTabBunch,
    showTabInjectionToken: showTabBunch.showTabInjectionToken,
  };
};
