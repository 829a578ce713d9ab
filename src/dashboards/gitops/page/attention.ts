import type { IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getPersistableValueInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import type { FollowedKinds } from "./followed-kinds.ts";

export type AttentionRow = { readonly selfLink: string };

type AttentionModel<Row> = Pick<FollowedKinds<never>, "areLoaded" | "missing"> & {
  readonly visibleItems: IComputedValue<readonly Row[]>;
  /** Whether there is nothing, also behind the filter. */
  readonly isEmpty: IComputedValue<boolean>;
};

type AttentionOptions<Row, Model> = {
  readonly id: string;
  readonly createModel: (di: Di, clusterId: string) => Promise<Model>;
  readonly columns: readonly ListColumn<Row>[];
};

/**
 * The objects that need attention in a cluster, with the list that shows them and the height that the user has given
 * it.
 */
export const getAttentionBunch = <Row extends AttentionRow, Model extends AttentionModel<Row>>({
  id,
  createModel,
  columns,
}: AttentionOptions<Row, Model>) => {
  const model = getInjectable({
    id,
    lifecycle: clusterTabLifecycle,
    instantiate: async (di, { clusterId, tabId }: ClusterTab) => {
      const showDetails = await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId);

      return {
        ...(await createModel(di, clusterId)),
        openItem: ({ selfLink }: Row) => showDetails({ clusterId, selfLink }),
      };
    },
  });
  const list = getItemListBunch<Row, ClusterTab>({
    id,
    items: async (di, tab) => (await di.inject(model, tab)).visibleItems,
    getRowId: ({ selfLink }) => selfLink,
    lifecycle: clusterTabLifecycle,
  });

  return getInjectableBunch({
    model,
    list,
    columns: getInjectable({
      id: `${id}-columns`,
      injectionToken: list.contributables.columnsInjectionToken,
      instantiate: () => columns,
    }),
    /** In pixels, for each cluster. Nothing where the user has not chosen one. */
    height: getPersistableValueInjectableBunch<number | undefined, [clusterId: string]>()({
      id: "needs-attention-height",
      defaultValue: { instantiate: () => async () => undefined },
    }),
  });
};

export type AttentionBunch<Row extends AttentionRow> = ReturnType<
  typeof getAttentionBunch<Row, AttentionModel<Row>>
>;
