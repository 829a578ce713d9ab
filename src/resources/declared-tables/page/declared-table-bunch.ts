/*
 * Builds, from one table declaration, the injectables that the table needs while it is registered.
 * The item list reads its rows, its readiness and its failure from the row holder that the drawing
 * component attaches rows to; both sides find it by the same id made of kind and parameters.
 * Around the list are two ways to read its selection, the kind of its row menu and its persisted
 * state. Everything comes as one bunch, so it can be registered and deregistered together.
 */
import { computed, observable } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { getDropDownMenuKindInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import {
  getPersistedTableStateInjectionToken,
  getTableRowMenuKind,
  selectedTableRowsInjectionToken,
  selectedTableRowsReactiveInjectionToken,
  type TableDeclaration,
  type TableKind,
  type TableParams,
} from "#ui/components/table/contracts.ts";
import { getInitialTableState } from "#ui/components/table/table-state.ts";
import { declaredTableRowsInjectable, getDeclaredTableInstanceId } from "./declared-rows.ts";

/** All that a declared table consists of, to be registered while it is the only one of its kind. */
export const getDeclaredTableBunch = ({
  kind: anyKind,
  getRowId,
  configurable = true,
}: TableDeclaration<unknown>) => {
  const kind = anyKind as TableKind<unknown, TableParams>;
  const lifecycle = {
    id: "keyed-singleton" as const,
    // Parameters are compared by content: "certificates" with `["one"]` gives the key
    // `["certificates","one"]` for whichever array brings them, so equal parameters share an
    // instance.
    getInstanceKey: (_: unknown, params: TableParams) => getDeclaredTableInstanceId(kind, params),
  };

  const list = getItemListBunch<unknown, TableParams>({
    id: kind,
    lifecycle,
    getRowId,
    // `getRows` is called inside the computed, so the items follow when other rows are attached.
    // Rows that are not there yet count as an empty list; `isReady` tells the two apart.
    items: (di, params) => {
      const { getRows } = di.inject(
        declaredTableRowsInjectable,
        getDeclaredTableInstanceId(kind, params),
      );

      return computed(() => getRows() ?? []);
    },
    // A failure counts as ready too. `getRows` stays undefined after one, so without the second
    // condition the list would go on waiting and not get to show that loading failed.
    isReady: (di, params) => {
      const rows = di.inject(declaredTableRowsInjectable, getDeclaredTableInstanceId(kind, params));

      return computed(() => rows.getRows() !== undefined || rows.hasFailed());
    },
    failedLoading: (di, params) => {
      const rows = di.inject(declaredTableRowsInjectable, getDeclaredTableInstanceId(kind, params));

      return computed(rows.hasFailed);
    },
    ignoresSortValuesOfContributedColumns: true,
  });
  const { selectedItemsInjectionToken } = list.consumables;
  const { tableStateInjectionToken, hiddenTableColumnsStateInjectionToken } = list.contributables;

  return getInjectableBunch({
    list,
    selectedRowsReactive: getInjectable({
      id: `declared-table-selected-rows-reactive-for(${kind})`,
      injectionToken: selectedTableRowsReactiveInjectionToken.for(kind) as never,
      // Hands out the selection as the list holds it, for callers that observe it. The spread
      // arguments are gathered into the tuple that the list takes as its parameters.
      instantiate:
        (di) =>
        (...params: TableParams) =>
          di.inject(selectedItemsInjectionToken, params),
    }),
    selectedRows: getInjectable({
      id: `declared-table-selected-rows-for(${kind})`,
      injectionToken: selectedTableRowsInjectionToken.for(kind) as never,
      // The selection may have to be awaited before it can be read, hence the async function. The
      // caller gets plain rows, which don't follow later changes.
      instantiate:
        (di) =>
        async (...params: TableParams) =>
          asNonReactive(await di.inject(selectedItemsInjectionToken, params)),
    }),
    rowMenuKind: getDropDownMenuKindInjectableBunch({
      id: `declared-table-row-menu-kind-for(${kind})`,
      kind: getTableRowMenuKind(kind),
      description: `The menu of a row of the table "${kind}", opened from the button at the end of the row or by right-clicking it.`,
    }),
    tableState: getInjectable({
      id: `declared-table-state-for(${kind})`,
      injectionToken: tableStateInjectionToken,
      // Stored by kind and without the parameters, so a table has one persisted state for whatever
      // it is drawn with. The box is shallow: a change has to replace the state, not alter it in
      // place.
      instantiate: (di) =>
        di
          .inject(getPersistedTableStateInjectionToken, kind)(
            ["table-state"],
            observable.box(getInitialTableState(), { deep: false }),
          )
          .promise(),
    }),
    ...(configurable && {
      hiddenColumns: getInjectable({
        id: `declared-table-hidden-columns-state-for(${kind})`,
        injectionToken: hiddenTableColumnsStateInjectionToken,
        instantiate: (di) =>
          di
            .inject(getPersistedTableStateInjectionToken, kind)(
              ["hidden-column-ids"],
              observable.set<string>([], { deep: false }),
            )
            .promise(),
      }),
    }),
  });
};
