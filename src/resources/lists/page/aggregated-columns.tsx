/*
 * Merges columns from three reactive sources into one computed array: single columns, groups of
 * columns, and those contributed to the table kind, which are first converted to the shape of the
 * others. The injections happen once per call, while the merging runs again when a source changes.
 * Each column carries the id of its contributor as `source`, so that a log message can tell where
 * a failing column comes from.
 */
import { computed } from "mobx";
import type { Di } from "#core/container/di.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { computedInjectManySettledWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { maybeGet } from "#core/utilities/reactive/reactive.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import {
  getSortValueOf,
  type TableColumn,
  type TableKind,
  tableColumnInjectionToken,
} from "#ui/components/table/contracts.ts";
import type { AggregatedColumn } from "./list-columns.ts";
import type { ListContributables } from "./list-tokens.ts";

/** All columns of a list in their order, also those that extensions have added to its table. */
export const getAggregatedColumns = <Item, Param>(
  di: Di,
  kind: TableKind<Item>,
  { columnInjectionToken, columnsInjectionToken }: ListContributables<Item, Param>,
  param: Param,
  {
    ignoresSortValuesOfContributedColumns = false,
  }: { readonly ignoresSortValuesOfContributedColumns?: boolean },
) => {
  const logError = di.inject(logErrorInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);
  const single = di.inject(computedInjectManyWithMetaInjectionToken)(columnInjectionToken, param);
  const several = di.inject(computedInjectManySettledWithMetaInjectionToken)(
    columnsInjectionToken,
    param,
  );
  const contributed = di.inject(computedInjectManyWithMetaInjectionToken)(
    tableColumnInjectionToken.for(kind),
  );

  // Only columns contributed to the table kind pass through here. The list's own columns keep
  // their `sortingCallback` even when the option is set.
  const getSortingCallback = (column: TableColumn<Item>, source: string) => {
    const getSortValue = getSortValueOf(column);

    // A column without a sort value loses nothing, so it gets no message.
    if (getSortValue && ignoresSortValuesOfContributedColumns) {
      logInfo(`The list "${kind}" orders its rows itself, so none is sorted by "${source}"`);
    }

    return ignoresSortValuesOfContributedColumns ? undefined : getSortValue;
  };

  /** Cells are drawn one by one. What reads all items has to get by with those that it can't read. */
  const toTolerant = (column: AggregatedColumn<Item>): AggregatedColumn<Item> => {
    const { id, source, rawContent, sortingCallback } = column;
    const tellFailure = (error: unknown) =>
      logError(`The column "${id}" of "${kind}" by "${source}" can't read an item`, error);

    // An absent reader has to stay undefined. `sortedFilteredItems` takes a column with a
    // `sortingCallback` for one to sort by, so a wrapper around nothing would count as one.
    return {
      ...column,
      rawContent: rawContent && tolerate(rawContent, tellFailure),
      sortingCallback: sortingCallback && tolerate(sortingCallback, tellFailure),
    };
  };

  const fromTableColumn = (column: TableColumn<Item>, source: string): AggregatedColumn<Item> => {
    const { id, orderNumber, Cell, Header, width, minWidth, fixed } = column;

    return {
      id,
      orderNumber,
      source,
      header: Header,
      content: (row) => <Cell row={row} />,
      sortingCallback: getSortingCallback(column, source),
      size: width,
      minSize: minWidth,
      enableResizing: !fixed,
    };
  };

  // `maybeGet` is called inside the computed, so a group of columns that is itself reactive is
  // followed too. `source` is spread last and wins over a property of that name on the column.
  return computed((): readonly AggregatedColumn<Item>[] =>
    orderByOrderNumber([
      ...single.get().map(({ instance, meta }) => ({ ...instance, source: meta.id })),
      ...several
        .get()
        .flatMap(({ instance, meta }) =>
          maybeGet(instance).map((column) => ({ ...column, source: meta.id })),
        ),
      ...contributed
        .get()
        .map(({ instance, meta }) => fromTableColumn(instance as TableColumn<Item>, meta.id)),
    ]).map(toTolerant),
  );
};
