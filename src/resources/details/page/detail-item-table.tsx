import { type ReactNode, useId, useMemo, useState } from "react";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { ColumnDefinition } from "#ui/components/table/columns.ts";
import { tableId } from "#ui/components/table/contracts.ts";
import { Table } from "#ui/components/table/table.tsx";
import { getInitialTableState, useOnStateChangeFor } from "#ui/components/table/table-state.ts";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div } from "#ui/elements/elements.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "../contracts.ts";

export type DetailItemColumn<Item> = Pick<
  ColumnDefinition<Item>,
  "id" | "header" | "size" | "minSize" | "enableResizing" | "meta"
> & {
  readonly renderValue: (item: Item) => ReactNode;
  /** Without it, texts and numbers are sorted as they are shown. */
  readonly getSortValue?: ((item: Item) => string | number | undefined) | undefined;
};

type Props<Item> = {
  readonly items: readonly Item[];
  /** Rows are drawn again with their columns, so the list should stay the same one. */
  readonly columns: readonly DetailItemColumn<Item>[];
  readonly getRowId: (item: Item) => string;
  /** The column that takes the width that the others leave. */
  readonly primaryColumnId?: string | undefined;
  readonly maxHeight?: number | undefined;
  readonly onRowClick?: ((item: Item) => void) | undefined;
  readonly className?: string | undefined;
  readonly headClassName?: string | undefined;
  readonly bodyClassName?: string | undefined;
  readonly rowClassName?: string | undefined;
  readonly [attribute: `data-${string}`]: unknown;
};

const rowHeight = 36;
/** With room for a scroll bar. */
const headHeight = 54;

const detailsTableId = tableId("reusable-kube-object-details-table");

/** A table within the details, as high as its rows as far as that goes. */
export const DetailItemTable = <Item,>({
  items,
  columns,
  getRowId,
  primaryColumnId,
  maxHeight = 500,
  onRowClick,
  className,
  headClassName,
  bodyClassName,
  rowClassName,
  ...props
}: Props<Item>) => {
  // Several tables may stand in one panel.
  const id = useId();
  const [state, setState] = useState(getInitialTableState);
  const onStateChange = useOnStateChangeFor(state, setState);
  const tableColumns = useMemo(
    () =>
      columns.map(
        (column): ColumnDefinition<Item, string> => ({
          // No heading is cut off.
          ...(typeof column.header === "string" && { minSize: 8 * column.header.length + 24 }),
          ...column,
          enableDragging: false,
          accessorFn: (item) => {
            const value = column.getSortValue?.(item) ?? column.renderValue(item);

            return typeof value === "string" || typeof value === "number" ? value : undefined;
          },
        }),
      ),
    [columns],
  );

  return (
    <Div
      data-testid="detail-item-table"
      $flex={{ direction: "vertical" }}
      $style={{ height: Math.min(maxHeight, headHeight + rowHeight * items.length) }}
      $className={className}
      {...props}
    >
      <Table
        id={detailsTableId}
        param={id}
        columns={tableColumns}
        data={items}
        getRowId={getRowId}
        state={state}
        onStateChange={onStateChange}
        resizableColumnId={primaryColumnId}
        onRowClick={onRowClick}
        headClassName={headClassName}
        bodyClassName={bodyClassName}
        rowClassName={rowClassName}
      />
    </Div>
  );
};

/** Objects that another one has to do with. A click on one leads to its details. */
export const DetailItemKubeObjectTable = <Item extends KubeObject>({
  objects,
  columns,
  clusterId,
  tabId,
}: ClusterTab & {
  readonly objects: readonly Item[];
  /** Between the name and the age. They should stay the same ones. */
  readonly columns: readonly DetailItemColumn<Item>[];
}) => {
  const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);
  const allColumns = useMemo(
    (): readonly DetailItemColumn<Item>[] => [
      {
        id: "name",
        header: "Name",
        size: 150,
        renderValue: (object) => object.getName(),
      },
      ...columns,
      {
        id: "age",
        header: "Age",
        size: 60,
        getSortValue: (object) => -object.getCreationTimestamp(),
        renderValue: ({ metadata }) => <ReactiveDuration timestamp={metadata.creationTimestamp} />,
      },
    ],
    [columns],
  );

  return (
    <DetailItemTable
      items={objects}
      columns={allColumns}
      getRowId={(object) => object.getId()}
      primaryColumnId="name"
      onRowClick={({ selfLink }) => show({ clusterId, selfLink })}
    />
  );
};
