import { camelCase, kebabCase, startCase } from "es-toolkit";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useDi } from "#core/container/components/use-inject.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { getNameOfKind, getPluralOfKind } from "#kube/kind-registry/display-names/contracts.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { eventStoreInjectionToken } from "#kube/kinds/event/event.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import {
  getShowKubeResourceTabBunch,
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import {
  getKubeResourceListNavigationTargetBunch,
  type KubeResourceListOfKindNavigationParams,
} from "#resources/tabs/navigation/contracts.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { showCreateResourceTabInjectionToken } from "#workspace/create-resource/contracts.ts";
import {
  getNavigationTargetKind,
  navigateToInjectionToken,
} from "#workspace/navigation/contracts.ts";
import { ClusterPage, kubeListViewDependentStoreInjectionToken } from "./cluster-page.tsx";
import { getColumnsOfKind, warningsColumn } from "./common-columns.tsx";
import { getKubeStoreItemListBunch, kubeListScopeLifecycle } from "./kube-lists.ts";
import { KubeObjectListLayoutV2 } from "./kube-object-list-layout.tsx";
import type { ItemListLayoutProps } from "./list-table.tsx";
import type { SortByState } from "./list-tokens.ts";
import { OnlyIfServed } from "./only-if-served.tsx";
import { fromKindColumn, type KindColumn } from "./value-columns.tsx";

type NewObject = {
  readonly kind: string;
  /** What it begins with: the template of the kind, unless given. */
  readonly template?: string | undefined;
  /** Takes the place of the editor, for kinds that have a dialog. */
  readonly openDialog?: ((di: Pick<Di, "inject">, tab: ClusterTab) => unknown) | undefined;
};

type ListPageOptions<Item extends KubeObject> = {
  readonly tableId: TableKind<Item>;
  readonly resource: string;
  readonly layout?:
    | Pick<ItemListLayoutProps<Item, ClusterTab>, "isSelectable" | "resizableColumnId">
    | undefined;
  /** Lets users add objects. */
  readonly newObject?: NewObject | undefined;
  /** The name of what the cluster may lack: "Helm Releases" */
  readonly addOnName?: string | undefined;
};

/** The page of a cluster that shows a list. */
export const getListPage =
  <Item extends KubeObject>({
    tableId,
    resource,
    layout,
    newObject,
    addOnName,
  }: ListPageOptions<Item>) =>
  ({ clusterId, tabId }: KubernetesResourcePageProps) => {
    const di = useDi();

    const add = ({ kind, template = kind, openDialog }: NewObject) =>
      openDialog
        ? openDialog(di, { clusterId, tabId })
        : di.inject(showCreateResourceTabInjectionToken, clusterId)({ startingTemplate: template });

    const page = (
      <ClusterPage clusterId={clusterId} tabId={tabId} resource={resource}>
        <KubeObjectListLayoutV2
          tableId={tableId}
          param={{ clusterId, tabId }}
          {...layout}
          {...(newObject && {
            addRemoveButtons: {
              addTooltip: `Create new ${startCase(newObject.kind)}`,
              onAdd: () => add(newObject),
            },
          })}
        />
      </ClusterPage>
    );

    return addOnName ? (
      <OnlyIfServed clusterId={clusterId} resources={[resource]} name={addOnName}>
        {page}
      </OnlyIfServed>
    ) : (
      page
    );
  };

export type KindListOptions<Item extends KubeObject> = {
  /** For `getColumnsOfKind`. */
  readonly columns: readonly KindColumn<Item>[];
  /** The id of the table, where it is not the plural of the kind: "network-policies". */
  readonly id?: string;
  /** That of the page, where it is not that of the kind. */
  readonly path?: string;
  /** No columns are added to these. */
  readonly hasAllColumns?: boolean;
  /** Shows beside the names what the events of the cluster warn of. */
  readonly hasWarnings?: boolean;
  readonly defaultSorting?: SortByState;
  readonly layout?: ListPageOptions<Item>["layout"];
  readonly newObject?: Omit<NewObject, "kind">;
  /** Clusters make these by themselves, so users can't add any. */
  readonly isMadeByCluster?: boolean;
  /** Not every cluster has the kind, nor has it for ever. */
  readonly isOfAddOn?: boolean;
};

/** The id that the list of a kind has, unless it is given one of its own. */
export const getListIdOfKind = (kindClass: Parameters<typeof getPluralOfKind>[0]): string =>
  kebabCase(getPluralOfKind(kindClass));

/**
 * The list of a kind: its page, its columns, and the ways there. All names come from the class of the kind.
 *
 *     export const configMapBunch = getKindList(configMapKindBunch, {
 *       columns: [["Keys", 300, (configMap) => configMap.getKeys()]],
 *     });
 */
export const getKindList = <Item extends KubeObject>(
  { kindClass, storeInjectionToken }: DeclaredKind<Item>,
  {
    columns,
    id = getListIdOfKind(kindClass),
    path: resource = toResourcePath(kindClass.apiBase) ?? "",
    hasAllColumns = false,
    hasWarnings = false,
    defaultSorting,
    layout,
    newObject,
    isMadeByCluster = false,
    isOfAddOn = false,
  }: KindListOptions<Item>,
) => {
  const list = getKubeStoreItemListBunch<Item>({
    id,
    ...(defaultSorting && { defaultSorting }),
    storeFor: (di, param) => di.inject(storeInjectionToken, param),
  });

  const Page = getListPage({
    tableId: list.kind,
    resource,
    layout,
    ...(isOfAddOn && { addOnName: getNameOfKind(kindClass) }),
    ...(!isMadeByCluster && { newObject: { kind: kindClass.kind, ...newObject } }),
  });

  const allColumns = hasAllColumns
    ? columns.map(fromKindColumn)
    : getColumnsOfKind(kindClass.namespaced, columns);

  const kind = getKubeResourceKind(kindClass.kind);
  const showTabBunch = getShowKubeResourceTabBunch({ kind, resource });
  const navigationTargetKind = getNavigationTargetKind<KubeResourceListOfKindNavigationParams>()(
    camelCase(id),
  );

  return getInjectableBunch({
    ...list,
    Page,
    isNamespaced: kindClass.namespaced,
    columnInjectionToken: list.contributables.columnInjectionToken,
    showTabBunch,
    showTabInjectionToken: showTabBunch.showTabInjectionToken,
    navigationTargetKind,
    navigateToInjectionToken: navigateToInjectionToken.for(navigationTargetKind),
    place: getKubeResourceListNavigationTargetBunch({
      kind: navigationTargetKind,
      resourceKind: kind,
    }),
    page: getInjectable({
      id: `page-of-${id}`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(resource),
      instantiate: () => Page,
    }),
    columns: getInjectableBunch(
      [...allColumns, ...(hasWarnings ? [warningsColumn] : [])].map((column, index) =>
        getInjectable({
          id: `${id}-${column.id}-column`,
          injectionToken: list.contributables.columnInjectionToken,
          lifecycle: kubeListScopeLifecycle,
          instantiate: () => ({ orderNumber: 10 * (index + 1), ...column }),
        }),
      ),
    ),
    ...(hasWarnings && {
      events: getInjectable({
        id: `event-store-as-dependent-store-for-${id}`,
        injectionToken: kubeListViewDependentStoreInjectionToken.for(resource),
        lifecycle: kubeObjectStoreLifecycle,
        instantiate: (di, { clusterId }) => di.inject(eventStoreInjectionToken, { clusterId }),
      }),
    }),
  });
};
