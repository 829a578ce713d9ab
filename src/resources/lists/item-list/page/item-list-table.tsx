/*
 * Draws a kind of list as a table put together from injected parts, and declares the default parts
 * for a kind. The columns of a declared table read their order numbers and visibility from two
 * observable maps; a computed drops the hidden columns and sorts the rest. The default table
 * component reads that computed and the items, and draws head and body cells from the same array
 * of columns. The two consumable functions write the maps, and the change comes back to the table
 * through the computeds.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { ComponentProps, ComponentType, Key, ReactNode } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { Table, TBody, Td, Tr } from "#ui/elements/elements.ts";
import { type ItemListKind, itemListSourceInjectionToken } from "./item-list.ts";

// Draws such a list as a table, whose parts others can replace one by one.

type TableProps = ComponentProps<typeof Table> & {
  readonly kind: ItemListKind;
  /**
   * The parameter with which the source of the items is injected. Together with the kind it
   * decides which items the table shows.
   */
  readonly instantiation: object;
};
type HeadRowProps = ComponentProps<typeof Tr> & Pick<TableProps, "kind" | "instantiation">;
/**
 * With `never` as the item, a row component written for one item type still fits the token shared
 * by all kinds, because props are a parameter and parameters accept narrower types.
 */
type BodyRowProps = HeadRowProps & { readonly item: never };
export type HeadCellProps = Pick<TableProps, "kind" | "instantiation"> & {
  readonly columnId: string;
  /** Its place among the shown columns, from 1. */
  readonly columnOrder: number;
};
export type BodyCellProps<Item> = HeadCellProps & { readonly item: Item };

/**
 * The id is the React key of the cells, the key into the order and visibility maps and a property
 * name in the declared bunch, so two columns of a table must not share one.
 */
type ColumnDefinition<Item> = {
  readonly id: string;
  readonly HeadCellComponent: ComponentType<HeadCellProps>;
  readonly BodyCellComponent: (props: BodyCellProps<Item>) => ReactNode;
};

export type ItemListTableColumn<Item = never> = ColumnDefinition<Item> & {
  /**
   * A sort key and not a position: it can be a fraction or negative, and only its relation to the
   * numbers of the other columns counts.
   */
  readonly orderNumber: IComputedValue<number>;
  /**
   * A column that leaves this out is shown.
   */
  readonly isVisible?: IComputedValue<boolean>;
};

// Each of them for the kind of a list.

export const itemListTableComponentInjectionToken = getInjectionToken<{
  readonly Component: ComponentType<TableProps>;
}>({ id: "item-list-table-row-component" });
export const itemListTableHeadRowComponentInjectionToken = getInjectionToken<{
  readonly Component: ComponentType<HeadRowProps>;
}>({ id: "item-list-table-head-row-component" });
export const itemListTableBodyRowComponentInjectionToken = getInjectionToken<{
  readonly Component: ComponentType<BodyRowProps>;
}>({ id: "item-list-table-body-row-component" });
export const itemListTableColumnInjectionToken = getInjectionToken<ItemListTableColumn>({
  id: "item-list-table-column",
});
/**
 * Holds the visible columns alone, already sorted. Its length is therefore also the highest order
 * that a column can be given.
 */
export const itemListTableOrderedColumnsInjectionToken = getInjectionToken<
  IComputedValue<readonly ItemListTableColumn[]>
>({ id: "item-list-table-ordered-columns-injection-token" });
export const getReactKeyOfItemListItemInjectionToken = getInjectionToken<(item: never) => Key>({
  id: "get-react-key-of-item-list-item",
});

/** The table of a list: `<ItemListTable kind={certificatesKind} instantiation={{ clusterId }} />` */
export const ItemListTable = getInjectableComponent<TableProps>({
  id: "item-list-table",
  // Looks the component up by kind while rendering and hands it all props, `kind` and
  // `instantiation` included, so that a replacement can inject the same columns and items.
  Component: (props) => {
    const { Component } = useInject(itemListTableComponentInjectionToken.for(props.kind));

    return <Component {...props} />;
  },
});

/**
 * It needs `observer`, since rendering reads computeds: without it, a moved or hidden column and
 * changed items would not be drawn again.
 */
export const ItemListTableComponentDefault = getInjectableComponent<TableProps>({
  id: "item-list-table-component-default",
  Component: observer(({ kind, instantiation, ...props }: TableProps) => {
    const HeadRow = useInject(itemListTableHeadRowComponentInjectionToken.for(kind)).Component;
    const BodyRow = useInject(itemListTableBodyRowComponentInjectionToken.for(kind)).Component;
    const getKey = useInject(getReactKeyOfItemListItemInjectionToken.for(kind));
    const columns = useInject(itemListTableOrderedColumnsInjectionToken.for(kind)).get();
    // The source is a promise of a computed. This `get` gives the computed, or undefined while
    // there is none yet, in which case the head is drawn over an empty body; the `get` further
    // down reads the items.
    const items = useInjectAsReactive(itemListSourceInjectionToken.for(kind), instantiation).get();
    // Both were taken out of `props` so that they do not reach `Table`, and go from here to the
    // rows and cells, which need them for their own lookups.
    const list = { kind, instantiation };

    // Head and body cells both take their place from here, so they agree on it. The first column
    // has index 0 and order 1, which is the same count that the function for setting an order
    // expects.
    const getCell = ({ id }: ItemListTableColumn, index: number) => ({
      ...list,
      columnId: id,
      columnOrder: index + 1,
    });

    return (
      <Table {...props}>
        <thead>
          <HeadRow {...list}>
            {columns.map((column, index) => (
              <column.HeadCellComponent key={column.id} {...getCell(column, index)} />
            ))}
          </HeadRow>
        </thead>
        <TBody>
          {items?.get().map((item) => (
            <BodyRow key={getKey(item)} item={item} {...list}>
              {columns.map((column, index) => (
                <column.BodyCellComponent key={column.id} item={item} {...getCell(column, index)} />
              ))}
            </BodyRow>
          ))}
        </TBody>
      </Table>
    );
  }),
});

export const ItemListTableHeadRowComponentDefault = getInjectableComponent<HeadRowProps>({
  id: "item-list-table-head-row-component-default",
  // `kind` and `instantiation` are taken out because they are meant for replacements of this
  // component and would otherwise be passed on to `Tr`.
  Component: ({ kind: _, instantiation: __, ...props }) => <Tr {...props} />,
});

export const ItemListTableBodyRowComponentDefault = getInjectableComponent<BodyRowProps>({
  id: "item-list-table-body-row-component-default",
  // As in the head row, only the props meant for the row element go on; `item` is there for rows
  // that look different depending on what they show.
  Component: ({ item: _, kind: __, instantiation: ___, ...props }) => <Tr {...props} />,
});

/**
 * Unlike the rows, this has no token by kind: the body cell component of a column wraps its own
 * content in it.
 */
export const ItemListTableBodyCellComponentDefault = getInjectableComponent<
  ComponentProps<typeof Td>
>({ id: "item-list-table-body-cell-component-default", Component: (props) => <Td {...props} /> });

/**
 * Declares the table of a list:
 *
 *     export const certificatesTable = getItemListTableDefaultBunch({
 *       kind: certificatesKind,
 *       getKey: ({ serialNumber }) => serialNumber,
 *       columns: [{ id: "name", HeadCellComponent: NameHead, BodyCellComponent: Name }],
 *     });
 */
export const getItemListTableDefaultBunch = <Item,>({
  kind,
  columns,
  getKey,
}: {
  readonly kind: ItemListKind<Item>;
  /**
   * The index in this array is the order number a column starts with. The ids become properties
   * that are spread last into the bunch, so they must also differ from its own keys, such as
   * `tableComponent`.
   */
  readonly columns: readonly ColumnDefinition<Item>[];
  /**
   * Must give a different key for each item of the list, and the same one for an item when the
   * list changes, since React tells the rows apart by it.
   */
  readonly getKey: (item: Item) => Key;
}) => {
  // This token and the next are made in this call and not at the top of the module, so callers get
  // them from `consumables` of the returned bunch.
  const setColumnOrderInjectionToken = getInjectionToken<(columnId: string, order: number) => void>(
    { id: `set-item-list-table-column-order-for-${kind}` },
  ).for(kind);
  const toggleColumnVisibilityInjectionToken = getInjectionToken<(columnId: string) => void>({
    id: `toggler-for-column-visibility-for-${kind}`,
  }).for(kind);

  const columnOrderStateInjectable = getInjectable({
    id: `table-column-order-state-for-${kind}`,
    // Starts empty and gets an entry only for a column that is moved. The others fall back to
    // their index.
    instantiate: () => observable.map<string, number>(),
  });
  const columnVisibilityStateInjectable = getInjectable({
    id: `get-item-list-table-column-visibility-state-for-${kind}`,
    // Starts empty as well; a column without an entry is visible.
    instantiate: () => observable.map<string, boolean>(),
  });

  // Each column is a contribution of its own to the token of the kind, so columns registered
  // elsewhere for that kind are sorted in among these, whose numbers start as 0, 1, 2 and so on.
  const getColumn = (column: ColumnDefinition<Item>, index: number) =>
    getInjectable({
      id: `table-column-for-${kind}-for-${column.id}`,
      injectionToken: itemListTableColumnInjectionToken.for(kind),
      instantiate: (di) => {
        const orders = di.inject(columnOrderStateInjectable);
        const visibilities = di.inject(columnVisibilityStateInjectable);

        // The maps are read inside the computeds and not while instantiating, so a later write
        // changes the number or the visibility while the column object stays the same.
        return {
          ...column,
          orderNumber: computed(() => orders.get(column.id) ?? index),
          isVisible: computed(() => visibilities.get(column.id) ?? true),
        };
      },
    });

  return getInjectableBunch({
    consumables: { setColumnOrderInjectionToken, toggleColumnVisibilityInjectionToken },
    tableComponent: getInjectable({
      id: `table-component-for-${kind}`,
      injectionToken: itemListTableComponentInjectionToken.for(kind),
      instantiate: () => ({ Component: ItemListTableComponentDefault }),
    }),
    headRowComponent: getInjectable({
      id: `table-head-row-component-for-${kind}`,
      injectionToken: itemListTableHeadRowComponentInjectionToken.for(kind),
      instantiate: () => ({ Component: ItemListTableHeadRowComponentDefault }),
    }),
    bodyRowComponent: getInjectable({
      id: `table-body-row-component-for-${kind}`,
      injectionToken: itemListTableBodyRowComponentInjectionToken.for(kind),
      instantiate: () => ({ Component: ItemListTableBodyRowComponentDefault }),
    }),
    columnOrderStateInjectable,
    setColumnOrderInjectable: getInjectable({
      id: `set-table-column-order-for-${kind}`,
      injectionToken: setColumnOrderInjectionToken,
      instantiate: (di) => {
        const orders = di.inject(columnOrderStateInjectable);
        // Comes through the token, so an order counts among all columns now shown for the kind,
        // not just those declared in this call.
        const shown = di.inject(itemListTableOrderedColumnsInjectionToken.for(kind));

        return (columnId, order) => {
          const ids = shown.get().map(({ id }) => id);

          // A hidden column is not in `shown`, so it is refused here just like an unknown id.
          if (!ids.includes(columnId)) {
            throw new Error(
              `Tried to set order for column "${columnId}" but it was not one of existing columns "${ids.join('", "')}".`,
            );
          }

          // Orders count from 1. The check also keeps the neighbour lookup below within the list:
          // with three shown columns, 1, 2 and 3 pass, while 0, 4 and 1.5 throw.
          if (!Number.isInteger(order) || order < 1 || order > ids.length) {
            throw new Error(
              `Tried to set order for column "${columnId}" of item list table "${kind}", but order "${order}" is not one of valid orders "1...${ids.length}".`,
            );
          }

          // The column itself is left out first, so that the order points at its neighbours after
          // the move and not at its own old place.
          const others = shown
            .get()
            .filter(({ id }) => id !== columnId)
            .map(({ orderNumber }) => orderNumber.get());
          // Take a, b and c with the numbers 0, 1 and 2. Moving c to order 2 leaves [0, 1], so its
          // neighbours are 0 and 1 and it gets 0.5. Moving c to order 1 finds nothing before it
          // and 0 after it, which gives -1. Moving a to order 3 leaves [1, 2], finds 2 before it
          // and nothing after it, and gives 3.
          const before = others[order - 2];
          const after = others[order - 1];

          // A number between those of its new neighbours leaves all others as they are.
          const next =
            before !== undefined && after !== undefined
              ? (before + after) / 2
              : expectDefined(after === undefined ? before : after) +
                (after === undefined ? 1 : -1);

          runInAction(() => orders.set(columnId, next));
        };
      },
    }),
    columnVisibilityStateInjectable,
    toggleColumnVisibilityInjectable: getInjectable({
      id: `toggler-for-column-visibility-for-${kind}`,
      injectionToken: toggleColumnVisibilityInjectionToken,
      instantiate: (di) => {
        const visibilities = di.inject(columnVisibilityStateInjectable);

        // No entry means visible, so the first toggle stores false. The order number is kept in
        // the other map, which lets a column return to its place when it is shown again.
        return (columnId) =>
          runInAction(() => visibilities.set(columnId, !(visibilities.get(columnId) ?? true)));
      },
    }),
    itemListTableOrderedColumnsInjectable: getInjectable({
      id: `item-list-table-ordered-columns-for-${kind}`,
      injectionToken: itemListTableOrderedColumnsInjectionToken.for(kind),
      instantiate: (di) => {
        const all = di.inject(computedInjectManyInjectionToken)(
          itemListTableColumnInjectionToken.for(kind),
        );

        // Visibility and order numbers are read within the computed, so that a change to either
        // one sorts the columns anew. The comparer takes plain numbers, hence the unwrapping of
        // both sides.
        return computed(() =>
          all
            .get()
            .filter(({ isVisible }) => isVisible?.get() ?? true)
            .toSorted((one, other) =>
              byOrderNumber(
                { orderNumber: one.orderNumber.get() },
                { orderNumber: other.orderNumber.get() },
              ),
            ),
        );
      },
    }),
    reactKeyOfItemListItemInjectable: getInjectable({
      id: `get-react-key-of-item-list-item-for-${kind}`,
      injectionToken: getReactKeyOfItemListItemInjectionToken.for(kind),
      // The instance is the function itself; the table calls it once per item while rendering.
      instantiate: () => getKey,
    }),
    ...Object.fromEntries(columns.map((column, index) => [column.id, getColumn(column, index)])),
  });
};
