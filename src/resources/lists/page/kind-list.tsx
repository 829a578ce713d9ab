import { startCase } from "es-toolkit";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { showCreateResourceTabInjectionToken } from "#workspace/create-resource/contracts.ts";
import { ClusterPage } from "./cluster-page.tsx";
import {
  ageColumn,
  nameColumn,
  namespaceColumn,
  toListColumn,
  type ValueColumn,
} from "./common-columns.tsx";
import { getKubeStoreItemListBunch, kubeListScopeLifecycle } from "./kube-lists.ts";
import { KubeObjectListLayoutV2 } from "./kube-object-list-layout.tsx";
import type { ListColumn } from "./list-columns.ts";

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
  /** In their order, between those of the name and the age. */
  readonly columns: readonly (ValueColumn<Item> | ListColumn<Item>)[];
  /** The template for a new object: that of the kind, unless given. */
  readonly template?: string | undefined;
  /** Clusters make these by themselves, so users can't add any. */
  readonly isMadeByCluster?: boolean;
};

/**
 * Declares the page of a built-in kind with its list:
 *
 *     export const configMapBunch = getKindList({
 *       id: "config-maps",
 *       kindClass: ConfigMap,
 *       storeInjectionToken: configMapStoreInjectionToken,
 *       columns: [["Keys", 300, (configMap) => configMap.getKeys()]],
 *     });
 */
export const getKindList = <Item extends KubeObject>({
  id,
  kindClass,
  storeInjectionToken,
  columns,
  template = kindClass.kind,
  isMadeByCluster = false,
}: Options<Item>) => {
  const resource = toResourcePath(kindClass.apiBase) ?? "";
  const list = getKubeStoreItemListBunch<Item>({
    id,
    storeFor: (di, param) => di.inject(storeInjectionToken, param),
  });

  const Page = ({ clusterId, tabId }: KubernetesResourcePageProps) => {
    const showCreateResourceTab = useInject(showCreateResourceTabInjectionToken, clusterId);

    return (
      <ClusterPage clusterId={clusterId} tabId={tabId} resource={resource}>
        <KubeObjectListLayoutV2
          tableId={list.kind}
          param={{ clusterId, tabId }}
          {...(!isMadeByCluster && {
            addRemoveButtons: {
              addTooltip: `Create new ${startCase(kindClass.kind)}`,
              onAdd: () => showCreateResourceTab({ startingTemplate: template }),
            },
          })}
        />
      </ClusterPage>
    );
  };

  return getInjectableBunch({
    ...list,
    isNamespaced: kindClass.namespaced,
    page: getInjectable({
      id: `page-of-${id}`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(resource),
      instantiate: () => Page,
    }),
    columns: getInjectableBunch(
      [
        nameColumn,
        ...(kindClass.namespaced ? [namespaceColumn] : []),
        ...columns.map((column) => ("id" in column ? column : toListColumn(column))),
        ageColumn,
      ].map((column, index) =>
        getInjectable({
          id: `${id}-${column.id}-column`,
          injectionToken: list.contributables.columnInjectionToken,
          lifecycle: kubeListScopeLifecycle,
          instantiate: () => ({ orderNumber: 10 * (index + 1), ...column }),
        }),
      ),
    ),
  });
};
