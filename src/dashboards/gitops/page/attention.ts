import type { IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { getPersistableValueInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import type { FollowedKinds } from "./followed-kinds.ts";
import { getPanelListBunch, type PanelRow } from "./panel-list.ts";

type AttentionModel<Row> = Pick<FollowedKinds<never>, "areLoaded" | "missing"> & {
  readonly visibleItems: IComputedValue<readonly Row[]>;
  /** Whether there is nothing, also behind the filter. */
  readonly isEmpty: IComputedValue<boolean>;
};

/** The objects that need attention in a cluster, with the list that shows them and the height that users give it. */
export const getAttentionBunch = <Row extends PanelRow, Model extends AttentionModel<Row>>(
  id: string,
  createModel: (di: Di, clusterId: string) => Promise<Model>,
  columns: readonly ListColumn<Row>[],
) =>
  getInjectableBunch({
    ...getPanelListBunch(
      id,
      async (di, { clusterId, tabId }) => {
        const showDetails = await di.inject(showKubeObjectDetailsPanelInjectionToken, tabId);

        return {
          ...(await createModel(di, clusterId)),
          openItem: ({ selfLink }: Row) => showDetails({ clusterId, selfLink }),
        };
      },
      columns,
    ),
    /** In pixels, for each cluster. Nothing where the user has not chosen one. */
    height: getPersistableValueInjectableBunch<number | undefined, [clusterId: string]>()({
      id: "needs-attention-height",
      defaultValue: { instantiate: () => async () => undefined },
    }),
  });

export type AttentionBunch<Row extends PanelRow> = ReturnType<
  typeof getAttentionBunch<Row, AttentionModel<Row>>
>;
