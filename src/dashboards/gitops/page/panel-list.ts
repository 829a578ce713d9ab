/*
 * Ties a list to the model that decides what it shows. The model and the list have the same
 * lifecycle, and the list asks for the model of its own tab and takes the visible items from it.
 * The columns are registered through the list's own token.
 */
import type { IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";

export type PanelRow = { readonly selfLink: string };

/** The model of a panel with a list, and that list. */
export const getPanelListBunch = <
  Row extends PanelRow,
  Model extends { readonly visibleItems: IComputedValue<readonly Row[]> },
>(
  id: string,
  createModel: (di: Di, tab: ClusterTab) => Promise<Model>,
  columns: readonly ListColumn<Row>[],
) => {
  const model = getInjectable({ id, lifecycle: clusterTabLifecycle, instantiate: createModel });
  const list = getItemListBunch<Row, ClusterTab>({
    id,
    // Hands on the observable itself and not its present value, so the list can follow what the
    // model shows.
    items: async (di, tab) => (await di.inject(model, tab)).visibleItems,
    // Rows are told apart by their link, so it has to be unique within a panel.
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
  });
};
