/*
 * Builds, from a short declaration, the tokens and injectables by which a connector's rows reach
 * its count and its table. Rows come from `items`, and the count, the row names and the status
 * text are computed from them, so they follow when the rows change. Columns take a way of their
 * own: the declared ones and those contributed by other features are merged under one token.
 * Whether the table is unfolded is not kept here but in the set shared by all connectors, under
 * this connector's kind.
 */
import { computed, type IComputedValue, runInAction } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken, type Token } from "#core/container/injection-token.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import { type MaybeReactive, maybeGet, type Reactive } from "#core/utilities/reactive/reactive.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { ColumnDefinition } from "#ui/components/table/columns.ts";
import { tableId } from "#ui/components/table/contracts.ts";
import { expandedConnectorTablesInjectable } from "./expanded-tables.ts";

/** Where the table is shown. Each place has a table of its own. */
export type ConnectorParam = { readonly uiOrigin: string };

type ConnectorColumn<Row> = ColumnDefinition<Row, ConnectorParam> & {
  /** Takes the free width. */
  readonly isDefaultResizableColumn?: boolean;
};

/**
 * What an integration has to declare. The declared columns are only the first contribution: other
 * features can add more through the bunch's column token.
 */
type ConnectorConfig<Row> = {
  readonly id: string;
  readonly getRowId: (row: Row) => string;
  readonly getRowName: (row: Row) => string;
  /**
   * Runs once for each place. It may answer at once or by a promise, as an async function is
   * wrapped around it; an error thrown in it therefore becomes a rejected promise.
   */
  readonly items: (di: Di, param: ConnectorParam) => MaybePromise<Reactive<readonly Row[]>>;
  readonly columns: readonly ConnectorColumn<Row>[];
  /** What one row is: "account". */
  readonly singularName: string;
};

/**
 * Derived from the function below, so the type follows whatever the bunch holds.
 */
export type IntegrationConnectorBunch<Row> = ReturnType<typeof getIntegrationConnectorBunch<Row>>;

/**
 * Declares what an integration is connected with, for `ConnectorTableStatus` and `ConnectorTable` to draw:
 *
 *     export const azureAccounts = getIntegrationConnectorBunch({
 *       id: "azure-accounts",
 *       singularName: "account",
 *       …
 *     });
 */
export const getIntegrationConnectorBunch = <Row>(config: ConnectorConfig<Row>) => {
  const { id, getRowId, getRowName, items, columns, singularName } = config;
  // Serves both as the table's id and as the key in the set of expanded tables. Two connectors
  // with the same id would fold and unfold together.
  const kind = tableId(id);

  // The connector's id is part of the token's id, which keeps connectors apart: "connector-items"
  // for "azure-accounts" becomes "connector-items-of(azure-accounts)".
  const getToken = <Instance>(name: string) =>
    getInjectionToken<Instance, ConnectorParam>({ id: `${name}-of(${id})` });

  const consumables = {
    itemsInjectionToken: getToken<Promise<Reactive<readonly Row[]>>>("connector-items"),
    totalCountInjectionToken: getToken<IComputedValue<number>>("connector-total-count"),
    rowNamesInjectionToken: getToken<IComputedValue<readonly string[]>>("connector-row-names"),
    columnsInjectionToken:
      getToken<IComputedValue<readonly ConnectorColumn<Row>[]>>("connector-columns"),
    resizableColumnIdInjectionToken: getToken<IComputedValue<string | undefined>>(
      "connector-resizable-column-id",
    ),
    toggleIntegrationItemInjectionToken: getToken<() => void>("toggle-integration-item"),
    statusTextInjectionToken: getToken<IComputedValue<string>>("connector-status-text"),
  };

  const contributables = {
    columnInjectionToken:
      getToken<MaybePromise<MaybeReactive<ConnectorColumn<Row> | readonly ConnectorColumn<Row>[]>>>(
        "connector-column",
      ),
    /** Told of every toggle by the user. */
    onConnectorItemToggledInjectionToken: getToken<(isExpanded: boolean) => unknown>(
      "on-connector-item-toggled",
    ),
  };

  // Makes an injectable with one instance for each place. The key is the `uiOrigin` text and not
  // the param object, so a param that is built anew in every render still finds the same instance,
  // and with it the same items.
  const forEachPlace = <Instance>(
    name: string,
    injectionToken: Token<(param: ConnectorParam) => Instance>,
    instantiate: (di: Di, param: ConnectorParam) => Instance,
  ) =>
    getInjectable({
      id: `${name}-for(${id})`,
      injectionToken,
      lifecycle: getKeyedSingletonLifecycleForObject<ConnectorParam>()("uiOrigin")(),
      instantiate,
    });

  /** None until they are there. */
  const readItems = (di: Di, param: ConnectorParam) => {
    const settled = di.inject(computedInjectManySettledInjectionToken)(
      consumables.itemsInjectionToken,
      param,
    );

    // A function and not a list, so that the reads happen inside the `computed` that calls it.
    // Only then does MobX track them, and the count and names change with the rows.
    return () => settled.get().flatMap((rows) => rows.get());
  };

  return getInjectableBunch({
    kind,
    consumables,
    contributables,
    _config: config,
    _private: getInjectableBunch({
      items: forEachPlace("items", consumables.itemsInjectionToken, async (di, param) =>
        items(di, param),
      ),
      columns: getInjectable({
        id: `columns-for(${id})`,
        injectionToken: contributables.columnInjectionToken,
        // The declared columns go through the same token as those of other features, so the merge
        // below needs no special case for them.
        instantiate: () => columns,
      }),
      allColumns: forEachPlace("all-columns", consumables.columnsInjectionToken, (di, param) => {
        const settled = di.inject(computedInjectManySettledInjectionToken)(
          contributables.columnInjectionToken,
          param,
        );

        // A contribution may be one column or a list, and plain or reactive. `maybeGet` unwraps
        // the reactive ones and `flatMap` levels the lists.
        return computed(() => settled.get().flatMap((contribution) => maybeGet(contribution)));
      }),
      resizableColumnId: forEachPlace(
        "resizable-column-id",
        consumables.resizableColumnIdInjectionToken,
        (di, param) => {
          const all = di.inject(consumables.columnsInjectionToken, param);

          // The first marked column wins, and without a mark the first of all. Of "name" and a
          // marked "region" it is "region"; with no columns yet it is undefined.
          return computed(
            () => (all.get().find((column) => column.isDefaultResizableColumn) ?? all.get()[0])?.id,
          );
        },
      ),
      totalCount: forEachPlace("total-count", consumables.totalCountInjectionToken, (di, param) => {
        const read = readItems(di, param);

        // Counts 0 while the items are still awaited, so the status text can't tell loading from
        // empty.
        return computed(() => read().length);
      }),
      rowNames: forEachPlace("row-names", consumables.rowNamesInjectionToken, (di, param) => {
        const read = readItems(di, param);

        return computed(() => read().map(getRowName));
      }),
      statusText: forEachPlace("status-text", consumables.statusTextInjectionToken, (di, param) => {
        const count = di.inject(consumables.totalCountInjectionToken, param);

        // Gives "1 account", but "0 accounts" and "2 accounts". The plural is made by an "s"
        // alone, so `singularName` has to be a word that allows it.
        return computed(() => `${count.get()} ${singularName}${count.get() === 1 ? "" : "s"}`);
      }),
      toggle: forEachPlace(
        "toggle-integration-item",
        consumables.toggleIntegrationItemInjectionToken,
        (di, param) => {
          const expanded = di.inject(expandedConnectorTablesInjectable);

          return () => {
            // Comes before the listeners are told, since they get the state after the toggle: true
            // when the table has just been unfolded.
            runInAction(() => toggleIn(expanded, kind));

            for (const tell of di.injectMany(
              contributables.onConnectorItemToggledInjectionToken,
              param,
            )) {
              // Read anew for each listener: if one of them folds the table again, the next one
              // hears false.
              tell(expanded.has(kind));
            }
          };
        },
      ),
    }),
    getRowId,
  });
};
