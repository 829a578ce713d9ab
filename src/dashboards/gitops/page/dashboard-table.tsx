/*
 * Draws the compact tables of dashboard panels, with a height that follows the number of rows
 * until the user chooses one. `useDashboardTableHeight` turns a persisted value into the resize
 * callbacks, and `useDashboardTableSizing` combines those with the row count and the line height
 * from the preferences. `DashboardTable` and `DashboardTableResizeHandle` each call the latter, so
 * a caller must give both the same table, scope, limit and resize, or the handle would act on
 * another height than the one shown.
 */
import { type IObservableValue, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useMemo } from "react";
import type { Alias } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { saveActiveElementInjectable } from "#resources/lists/page/focus-after-details.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { getTokensOfList } from "#resources/lists/page/list-tokens.ts";
import { tablesRowLineHeightInjectable } from "#settings/user-preferences/contracts.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import type { TShirtSize } from "#ui/elements/scale.ts";
import { PanelResizeHandle } from "./panel-resize-handle.tsx";
import { getTableSizing, type TableResize, type TableSizing } from "./table-sizing.ts";

type SizedTable<Item> = {
  readonly tableId: TableKind<Item>;
  readonly scope: ClusterTab;
  /** How many it grows to by itself. Without a limit, the table fills its panel. */
  readonly maxRows?: number | undefined;
  readonly resize?: TableResize | undefined;
};

/** Only for components drawn by `observer`. */
export const useDashboardTableSizing = <Item,>({
  tableId,
  scope,
  maxRows,
  resize,
}: SizedTable<Item>): TableSizing => {
  const { consumables } = getTokensOfList<Item, ClusterTab>(tableId);
  // Counts the rows after filtering, so the table can shrink with its filter. Until the items are
  // there this is undefined, and the row count is passed on as undefined rather than as 0.
  const items = useInjectAsReactive(consumables.filteredItemsInjectionToken, scope).get();

  return getTableSizing({
    lineHeight: useInject(tablesRowLineHeightInjectable).get(),
    rowCount: items?.get().length,
    maxRows,
    resize,
  });
};

/**
 * Lets the user choose the height of a table for each cluster, which a persisted value keeps. Nothing until that
 * is there. Only for components drawn by `observer`.
 */
export const useDashboardTableHeight = (
  persistable: Alias<(clusterId: string) => Promise<IObservableValue<number | undefined>>>,
  clusterId: string,
  { onResizeEnd, onReset }: { readonly onResizeEnd: () => void; readonly onReset: () => void },
): TableResize | undefined => {
  const state = useInjectAsReactive(persistable, clusterId).get();
  // Observable state is changed inside an action, as MobX expects. Storing undefined takes the
  // user's choice back.
  const store = (height: number | undefined) => runInAction(() => state?.set(height));

  // Two kinds of undefined matter here. If the whole result is undefined, the persisted value is
  // not there yet; if only `height` is, the user has not chosen one.
  return (
    state && {
      height: state.get(),
      onResize: store,
      onResizeEnd,
      // The height is cleared before the caller hears of it, so `onReset` already finds the new
      // state.
      onReset: () => {
        store(undefined);
        onReset();
      },
    }
  );
};

type DashboardTableProps<Item> = SizedTable<Item> &
  Pick<ComponentProps<typeof ItemListLayoutV2<Item, ClusterTab>>, "customizeTableRowProps"> & {
    readonly onRowClick?: ((item: Item) => unknown) | undefined;
    readonly "data-testid"?: string | undefined;
  };

/** A compact list in a panel of a dashboard. */
export const DashboardTable = observer(
  <Item,>({
    tableId,
    scope,
    maxRows,
    resize,
    onRowClick,
    customizeTableRowProps,
    ...props
  }: DashboardTableProps<Item>) => {
    const saveActiveElement = useInject(saveActiveElementInjectable, scope.clusterId);
    const { rowSize, allRowsHeight, shownHeight } = useDashboardTableSizing({
      tableId,
      scope,
      maxRows,
      resize,
    });
    // Derived from the total height, so that the row heights agree with the sizing. A height of
    // 100 with rows of 24 gives 4.17, rounded up to 5 entries; an unknown height gives none.
    const rowCount = Math.ceil((allRowsHeight ?? 0) / rowSize);
    // Memoized so that the array keeps its identity between renders until the number or the size
    // of the rows changes.
    const rowHeights = useMemo(
      () => Array.from({ length: rowCount }, () => rowSize),
      [rowCount, rowSize],
    );

    // Without a height to show, the box may shrink within its panel; with one, it is fixed to it.
    // Remaining props such as the test id land on this box, not on the list.
    return (
      <Div
        $flexChild={shownHeight === undefined ? "shrinkable" : "fixed"}
        $overflow="hidden"
        $style={{ height: shownHeight }}
        {...props}
      >
        <ItemListLayoutV2
          tableId={tableId}
          param={scope}
          resizableColumnId="message"
          onDetails={
            onRowClick &&
            ((item: Item) => {
              // Has to come before the click is passed on: opening the details can move the focus,
              // and then the element that had it could no longer be told.
              saveActiveElement();

              return onRowClick(item);
            })
          }
          customizeTableRowProps={customizeTableRowProps}
          tableProps={{ rowHeights }}
        />
      </Div>
    );
  },
) as <Item>(props: DashboardTableProps<Item>) => ReactNode;

/** Lies below the panel of a table. */
export const DashboardTableResizeHandle = observer(
  <Item,>({ gap, ...table }: SizedTable<Item> & { readonly gap: TShirtSize }) => {
    const { rowSize, oneRowHeight, allRowsHeight, shownHeight } = useDashboardTableSizing(table);
    const { resize } = table;

    // There is no handle until both the stored height and the size of the rows are known. The
    // shown height comes after the spread and replaces the stored one, which is undefined until
    // the user has chosen. Dragging stops at the height of one row.
    return (
      resize &&
      allRowsHeight !== undefined &&
      shownHeight !== undefined && (
        <PanelResizeHandle
          {...resize}
          height={shownHeight}
          minHeight={oneRowHeight}
          step={rowSize}
          gap={gap}
        />
      )
    );
  },
) as <Item>(props: SizedTable<Item> & { readonly gap: TShirtSize }) => ReactNode;
