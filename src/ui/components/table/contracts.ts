import type { ComponentType } from "react";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { Subscribable } from "#core/subscribables/contracts.ts";
import type { PersistableState, Persisted } from "#storage/persisted-state/contracts.ts";
import {
  type DropDownMenuKind,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";

// A table is declared by its kind. Everybody may add columns and actions to a kind, or draw its table.

/** The parameters that tell apart several tables of one kind, such as the id of a cluster. */
export type TableParams = readonly (string | number | boolean)[];

type About<Row, Params> = { readonly row: Row; readonly params: Params };

/** The identity of a table, about its rows and its parameters. */
export type TableKind<Row = unknown, Params extends TableParams = []> = TypedSpecifier<
  About<Row, Params>,
  string
>;

/** Any kind of tables, for tokens and functions that take all. */
export type AnyTableKind = TypedSpecifier<unknown, string>;

/** The type of a kind's rows: `TableRow<typeof nodesTableKind>` */
export type TableRow<Kind> = Kind extends TableKind<infer Row, TableParams> ? Row : never;

/** `export const nodesTableKind = getTableKind<Node, [clusterId: string]>()("nodes")` */
export const getTableKind =
  <Row, Params extends TableParams = []>() =>
  (id: string): TableKind<Row, Params> =>
    getTypedSpecifier<About<Row, Params>>()(id);

/** Names a table that is drawn without having been declared. */
export const tableId = (id: string): AnyTableKind => getTypedSpecifier<unknown>()(id);

/** Tells apart the declarations of a kind that come from several features. */
export const getScopedTableKindId = (kind: AnyTableKind, scopeIds: ScopeIds): string =>
  JSON.stringify([...scopeIds, kind]);

export const tableKindInjectionToken = getInjectionToken2<() => { readonly kind: AnyTableKind }>({
  id: "table-kind",
  cardinality: "zero-or-many",
})();

/** Makes a kind known to those who want to add to its table. */
export const getTableKindInjectableBunch = ({
  id,
  kind,
}: {
  readonly id: string;
  readonly kind: AnyTableKind;
}) =>
  getInjectableBunch({
    kind: getInjectable2({
      id,
      injectionToken: tableKindInjectionToken,
      instantiate: () => () => ({ kind }),
    }),
  });

export type TableColumnCellProps<Row> = { readonly row: Row };

export type TableColumn<Row = never> = {
  /** Unique within the kind. */
  readonly id: string;
  readonly orderNumber?: number | undefined;
  readonly Cell: ComponentType<TableColumnCellProps<Row>>;
  readonly Header: ComponentType;
  /** In pixels. */
  readonly width?: number | undefined;
  readonly minWidth?: number | undefined;
  /** The user can't resize it. */
  readonly fixed?: boolean | undefined;
};

/** A function that gives what rows are sorted by. Those without a value come last. */
export type GetSortValue<Row = never> = (row: Row) => string | number | undefined;

// Extensions may bring a copy of this code, whose columns sort as well.
const sortValueKey = Symbol.for("@k8sostrel/table-contracts:table-column-sort-value");

export const getSortValueOf = <Row>(column: TableColumn<Row>): GetSortValue<Row> | undefined =>
  (column as { readonly [sortValueKey]?: GetSortValue<Row> })[sortValueKey];

/** The columns of a kind of tables. */
export const tableColumnInjectionToken = getInjectionToken2<() => TableColumn>({
  id: "table-column",
  cardinality: "zero-or-many",
})(<Row>(kind: TableKind<Row, TableParams>) =>
  getInjectionToken2<() => TableColumn<Row>>({
    id: `table-column-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })(),
);

type ColumnOptions<Row> = TableColumn<Row> & { readonly kind: TableKind<Row, TableParams> };

/** Adds a column to a table. */
export const getTableColumnInjectableBunch = <Row>(options: ColumnOptions<Row>) =>
  getCoreTableColumnInjectableBunch(options);

/** The same, for a column that the table can be sorted by. */
export const getCoreTableColumnInjectableBunch = <Row>({
  kind,
  getSortValue,
  ...column
}: ColumnOptions<Row> & { readonly getSortValue?: GetSortValue<Row> }) =>
  getInjectableBunch({
    column: getInjectable2({
      id: column.id,
      injectionToken: tableColumnInjectionToken.for(kind) as AnyToken,
      instantiate: () => () => ({
        ...column,
        ...(getSortValue && { [sortValueKey]: getSortValue }),
      }),
    }),
  });

/** Drawn in the header of a column, after its text when the position is "end". */
export type ColumnHeaderIcon = {
  readonly Component: ComponentType;
  readonly position: "start" | "end";
};

/**
 * The icons in the heads of columns, for a kind and then for the id of a column, each with the table's
 * parameters.
 */
export const columnHeaderIconInjectionToken = getInjectionToken2<
  (param: never) => ColumnHeaderIcon
>({ id: "column-header-icon", cardinality: "zero-or-many" })();

/** Where a table was scrolled to when it was shown last. */
export type TableScrollOffset = {
  readonly getCurrentOffset: () => number;
  readonly setCurrentOffset: (offset: number) => void;
};

/** The place that a table is scrolled to, for its kind, and kept for each of its parameters. */
export const tableScrollOffsetInjectionToken = getInjectionToken2<
  (param: never) => TableScrollOffset
>({ id: "table-scroll-offset", cardinality: "zero-or-one" })();

/**
 * The arrangement of the tables of a scope, such as a cluster, kept for the next start:
 *
 *     const getPersistedTableState = di.inject(getPersistedTableStateInjectionToken, clusterId);
 *     const state = await getPersistedTableState(
 *       [nodesTableKind, "table-state"],
 *       observable.box(getInitialTableState(), { deep: false }),
 *     ).promise();
 */
export const getPersistedTableStateInjectionToken = getInjectionToken2<
  (
    scope: string,
  ) => <State extends PersistableState>(
    keyPath: readonly string[],
    localState: State,
  ) => Persisted<State>
>({ id: "get-persisted-table-state", cardinality: "one" })();

/** Names one drawn table: `getTableViewKey(nodesTableKind, { clusterId })` */
export const tableViewKeyForInjectionToken =
  getServiceInjectionToken<(kind: AnyTableKind, param: unknown) => string>("table-view-key-for");

type GetData<Row, Params extends TableParams> = (...params: Params) => Subscribable<readonly Row[]>;

type GetOnRowActivation<Row, Params extends TableParams> = (
  ...params: Params
) => (row: Row) => unknown;

/** The data of a table, for its kind and then for the scopes that it is declared in. */
export const tableDataInjectionToken = getInjectionToken2<GetData<never, never>>({
  id: "table-data",
  cardinality: "zero-or-many",
})((kind: AnyTableKind) =>
  getInjectionToken2<GetData<never, never>>({
    id: `table-data-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })((scopeIds: ScopeIds) => {
    const scopedId = getScopedTableKindId(kind, scopeIds);

    return getInjectionToken2<GetData<never, never>>({
      id: `table-data-${scopedId}`,
      speciality: scopedId,
      cardinality: "one",
    })();
  }),
);

/** The work of a click on a row, for the kind of its table and then for the scopes that it is declared in. */
export const onTableRowActivationInjectionToken = getInjectionToken2<
  GetOnRowActivation<never, never>
>({ id: "on-table-row-activation", cardinality: "zero-or-many" })((kind: AnyTableKind) =>
  getInjectionToken2<GetOnRowActivation<never, never>>({
    id: `on-table-row-activation-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })((scopeIds: ScopeIds) => {
    const scopedId = getScopedTableKindId(kind, scopeIds);

    return getInjectionToken2<GetOnRowActivation<never, never>>({
      id: `on-table-row-activation-${scopedId}`,
      speciality: scopedId,
      cardinality: "zero-or-one",
    })();
  }),
);

type TableOptions<Row> = {
  readonly getRowId: (row: Row) => string;
  readonly selectable?: boolean | undefined;
  /** The user may arrange the columns, unless it is false. */
  readonly configurable?: boolean | undefined;
};

export type TableDeclaration<
  Row = never,
  Params extends TableParams = never,
> = TableOptions<Row> & {
  readonly kind: AnyTableKind;
  readonly scopeIds: ScopeIds;
  readonly data: GetData<Row, Params>;
  readonly onRowActivation: GetOnRowActivation<Row, Params> | undefined;
};

export const tableDeclarationInjectionToken = getInjectionToken2<() => TableDeclaration>({
  id: "table-declaration",
  cardinality: "zero-or-many",
})();

/**
 * Declares the table of a kind, for `Table` to draw:
 *
 *     export const certificatesTable = getTableInjectableBunch({
 *       kind: certificatesTableKind,
 *       getRowId: ({ metadata }) => metadata.uid,
 *       data: { instantiate: (di) => di.inject(certificates.subscribable) },
 *     });
 */
export const getTableInjectableBunch = <Row, Params extends TableParams>({
  kind,
  data,
  onRowActivation,
  ...options
}: TableOptions<Row> & {
  readonly kind: TableKind<Row, Params>;
  readonly data: Instantiable<GetData<Row, NoInfer<Params>>>;
  readonly onRowActivation?: Instantiable<GetOnRowActivation<Row, NoInfer<Params>>>;
}) => {
  const dataInjectable = getInjectableForInstantiable(`table-${kind}-data`, data);
  const activationInjectable =
    onRowActivation &&
    getInjectableForInstantiable(`table-${kind}-on-row-activation`, onRowActivation);

  return getInjectableBunch({
    _private: getInjectableBunch({ dataInjectable, activationInjectable }),
    data: getInjectable2({
      id: `table-data-${kind}`,
      injectionToken: ({ scopeIds }) => tableDataInjectionToken.for(kind).for(scopeIds) as AnyToken,
      instantiate: (di) => di.inject(dataInjectable),
    }),
    ...(activationInjectable && {
      onRowActivation: getInjectable2({
        id: `on-table-row-activation-${kind}`,
        injectionToken: ({ scopeIds }) =>
          onTableRowActivationInjectionToken.for(kind).for(scopeIds) as AnyToken,
        instantiate: (di) => di.inject(activationInjectable),
      }),
    }),
    declaration: getInjectable2({
      id: `table-${kind}`,
      injectionToken: tableDeclarationInjectionToken as AnyToken,
      consumptions: [tableDataInjectionToken, onTableRowActivationInjectionToken],
      instantiate: (di) => {
        const activationToken = onTableRowActivationInjectionToken.for(kind).for(di.scopeIds);

        return () => ({
          ...options,
          kind,
          scopeIds: di.scopeIds,
          data: di.inject(tableDataInjectionToken.for(kind).for(di.scopeIds)),
          onRowActivation: di.hasRegistrations(activationToken)
            ? di.inject(activationToken)
            : undefined,
        });
      },
    }),
  });
};

/** Drawn in the corner of a table. */
export type TableAction<Row = never, Params extends TableParams = never> = {
  readonly id: string;
  readonly orderNumber?: number | undefined;
  readonly Component: ComponentType<{
    readonly params: Params;
    readonly selectedRows: readonly Row[];
  }>;
};

/** The actions of a kind of tables. */
export const tableActionInjectionToken = getInjectionToken2<() => TableAction>({
  id: "table-action",
  cardinality: "zero-or-many",
})(<Row, Params extends TableParams>(kind: TableKind<Row, Params>) =>
  getInjectionToken2<() => TableAction<Row, Params>>({
    id: `table-action-${kind}`,
    speciality: kind,
    cardinality: "zero-or-many",
  })(),
);

export const getTableActionInjectableBunch = <Row, Params extends TableParams>({
  kind,
  ...action
}: TableAction<Row, Params> & { readonly kind: TableKind<Row, Params> }) =>
  getInjectableBunch({
    action: getInjectable2({
      id: action.id,
      injectionToken: tableActionInjectionToken.for(kind) as AnyToken,
      instantiate: () => () => action,
    }),
  });

/** The rows that are selected at the moment of the call, for a kind. */
export const selectedTableRowsInjectionToken = getInjectionToken2<
  () => (...params: never) => Promise<readonly never[]>
>({ id: "selected-table-rows", cardinality: "zero-or-many" })(
  <Row, Params extends TableParams>(kind: TableKind<Row, Params>) =>
    getInjectionToken2<() => (...params: Params) => Promise<readonly Row[]>>({
      id: `selected-table-rows-${kind}`,
      speciality: kind,
      cardinality: "zero-or-one",
    })(),
);

/** The selected rows as they change, for a kind. */
export const selectedTableRowsReactiveInjectionToken = getInjectionToken2<
  () => (...params: never) => Promise<{ readonly get: () => readonly never[] }>
>({ id: "selected-table-rows-reactive", cardinality: "zero-or-many" })(
  <Row, Params extends TableParams>(kind: TableKind<Row, Params>) =>
    getInjectionToken2<
      () => (...params: Params) => Promise<{ readonly get: () => readonly Row[] }>
    >({
      id: `selected-table-rows-reactive-${kind}`,
      speciality: kind,
      cardinality: "zero-or-one",
    })(),
);

/** The data for the items of a row's menu. */
export type TableRowMenuData<Row, Params extends TableParams> = About<Row, Params>;

/** The menu of each row, which opens from its end or by a right click. */
export const getTableRowMenuKind = <Row, Params extends TableParams>(
  kind: TableKind<Row, Params>,
): DropDownMenuKind<TableRowMenuData<Row, Params>> =>
  getDropDownMenuKind<TableRowMenuData<Row, Params>>()(`table-row-menu(${kind})`);

/** Draws the table that is declared for a kind. */
export const Table = getInjectionTokenComponent2<{
  readonly kind: AnyTableKind;
  readonly params: TableParams;
  /** As high as its rows, in place of as high as there is room. */
  readonly fitsRows?: boolean | undefined;
}>({ id: "table" })();
