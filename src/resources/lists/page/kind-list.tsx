import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { ClusterPage } from "./cluster-page.tsx";
import { ageColumn, nameColumn, namespaceColumn } from "./common-columns.tsx";
import { getKubeStoreItemListBunch, kubeListScopeLifecycle } from "./kube-lists.ts";
import { KubeObjectListLayoutV2 } from "./kube-object-list-layout.tsx";
import type { ListColumn } from "./list-columns.ts";

/**
 * Declares the page of a built-in kind with its list, by the columns that it has besides name, namespace
 * and age:
 *
 *     export const configMapList = getKindList({
 *       id: "config-maps",
 *       resource: "/api/configmaps",
 *       storeInjectionToken: configMapStoreInjectionToken,
 *       columns: [getValueColumn({ id: "keys", header: "Keys", getValue: getKeys })],
 *     });
 */
export const getKindList = <Item extends KubeObject>({
  id,
  resource,
  isNamespaced = true,
  storeInjectionToken,
  columns,
}: {
  readonly id: string;
  readonly resource: string;
  readonly isNamespaced?: boolean;
  readonly storeInjectionToken: InjectionToken<
    MaybePromise<BaseKubeObjectStore<Item>>,
    StoreParameter
  >;
  readonly columns: readonly ListColumn<Item>[];
}) => {
  const list = getKubeStoreItemListBunch<Item>({
    id,
    storeFor: (di, param) => di.inject(storeInjectionToken, param),
  });

  const Page = ({ clusterId, tabId }: KubernetesResourcePageProps) => (
    <ClusterPage clusterId={clusterId} tabId={tabId} resource={resource}>
      <KubeObjectListLayoutV2 tableId={list.kind} param={{ clusterId, tabId }} />
    </ClusterPage>
  );

  return getInjectableBunch({
    ...list,
    page: getInjectable({
      id: `page-of-${id}`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(resource),
      instantiate: () => Page,
    }),
    columns: getInjectableBunch(
      [nameColumn, ...(isNamespaced ? [namespaceColumn] : []), ...columns, ageColumn].map(
        (column, index) =>
          getInjectable({
            id: `${id}-${column.id}-column`,
            injectionToken: list.contributables.columnInjectionToken,
            lifecycle: kubeListScopeLifecycle,
            instantiate: () => ({ orderNumber: 100 + 10 * index, ...column }),
          }),
      ),
    ),
  });
};
