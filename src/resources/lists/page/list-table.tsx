/*
 * Draws the table of one list from what is injected for its `tableId` and `param`. Rows arrive
 * filtered and sorted, so what is decided here is which columns show, what an empty table says and
 * what the corner buttons do. Contributed columns lose the hidden ones, become table columns and
 * are put between the selection column and the menu column. Contributed table state and hidden
 * columns may arrive late, and the table is drawn without them until then.
 */
import { computed, observable } from "mobx";
import { observer } from "mobx-react";
import { type ComponentProps, type ReactNode, useMemo } from "react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import type { Token } from "#core/container/injection-token.ts";
import { computedInjectManySettledInjectionToken } from "#core/container/reactive/computed-inject-many-settled.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { TableView } from "#ui/components/table/table.tsx";
import { getInitialTableState } from "#ui/components/table/table-state.ts";
import { Button, Span } from "#ui/elements/elements.ts";
import { AddRemoveButtons, type AddRemoveButtonsProps } from "./add-remove-buttons.tsx";
import { Centred } from "./centred.tsx";
import { getMenuColumn, getSelectionColumn } from "./fixed-columns.tsx";
import { getTokensOfList } from "./list-tokens.ts";
import { NothingFoundSoFar } from "./load-failure.tsx";
import { type RemoveDialogProps, useRemoveDialog } from "./remove-dialog.tsx";
import { toTableColumn } from "./table-columns.tsx";

/**
 * Handed to the table untouched through `rowOptions`, so an option added here needs no other
 * change in this component.
 */
type TablePassThrough<Item> = Pick<
  ComponentProps<typeof TableView<Item>>,
  "rowDropDownMenu" | "customizeTableRowProps" | "resizableColumnId" | "rowsAreActivatable"
>;

export type ItemListLayoutProps<Item, Param extends object> = TablePassThrough<Item> & {
  readonly tableId: TableKind<Item>;
  /**
   * Its JSON decides whether the selection and menu columns are rebuilt, so whatever tells two
   * lists apart has to survive `JSON.stringify`.
   */
  readonly param: Param;
  /**
   * Unless it is true, there is no selection column.
   */
  readonly isSelectable?: boolean | undefined;
  /** Whether the details panel shows an item. */
  readonly isDetailsItem?: ((item: Item) => boolean) | undefined;
  /** Its row, where the caller knows that. */
  readonly detailsItemId?: string | undefined;
  /**
   * Called when a row is clicked.
   */
  readonly onDetails?: ((item: Item) => unknown) | undefined;
  /**
   * The menu column keeps the function it was built with while the list stays the same, so the
   * function should not depend on values that change between renders.
   */
  readonly renderItemMenu?: ((item: Item) => ReactNode) | undefined;
  /**
   * Spread over the defaults: an `onRemove` given here replaces the remove dialog, and `onAdd`
   * with its tooltip is offered in the empty table too.
   */
  readonly addRemoveButtons?: Partial<AddRemoveButtonsProps> | undefined;
  /** Stands beside the buttons that add and remove. */
  readonly cornerContent?: ReactNode;
  /**
   * Spread last onto the table, so it overrides whatever is set here, even `data` or `columns`.
   */
  readonly tableProps?: Partial<ComponentProps<typeof TableView<Item>>> | undefined;
  /**
   * Chooses the text and behaviour of the dialog from the items about to be removed.
   */
  readonly customizeRemoveDialog?: ((items: readonly Item[]) => RemoveDialogProps) | undefined;
  /**
   * Takes the place of a plain sentence when loading has failed.
   */
  readonly failedToLoadMessage?: ReactNode;
  readonly spinnerTestId?: string | undefined;
};

/**
 * Being an observer, it is drawn again when a value that it read with `.get()` changes.
 */
const TableOfList = observer(
  <Item, Param extends object>({
    tableId,
    param,
    isSelectable,
    isDetailsItem,
    detailsItemId,
    onDetails,
    renderItemMenu,
    addRemoveButtons,
    cornerContent,
    tableProps,
    customizeRemoveDialog,
    failedToLoadMessage,
    ...rowOptions
  }: ItemListLayoutProps<Item, Param>) => {
    const di = useDi();
    // A new object at each render, which is why the memo of the fixed columns depends on `tableId`
    // and the JSON of `param` instead.
    const list = { tableId, param };
    const { consumables, contributables } = getTokensOfList<Item, Param>(tableId);
    const logError = useInject(logErrorInjectionToken);
    const getRowId = useInject(consumables.getRowIdInjectionToken, param);
    const columns = useInject(consumables.aggregatedColumnsInjectionToken, param);
    const isReady = useInject(consumables.isReadyInjectionToken, param).get();
    const failedLoading = useInject(consumables.failedLoadingInjectionToken, param).get();
    const loadErrors = useInject(consumables.loadErrorsInjectionToken, param).get() ?? [];
    const amountOfItems = useInject(consumables.amountOfItemsInjectionToken, param).get();
    const filters = useInject(consumables.filtersInjectionToken, param).get();
    const items = useInject(consumables.sortedFilteredItemsInjectionToken, param).get();
    const selectedItems = useInject(consumables.selectedItemsInjectionToken, param).get();
    const resetFilters = useInject(consumables.resetFiltersInjectionToken, param);
    // Takes the first contributed set. It is undefined until that has settled, and stays so if
    // nobody contributes one.
    const [hiddenColumnIds] = useSettled(
      contributables.hiddenTableColumnsStateInjectionToken,
      param,
    );
    const [contributedState] = useSettled(contributables.tableStateInjectionToken, param);
    // Used until a contributed state is there, or for good in lists without one. The memo keeps
    // the same box across renders, so the table's state isn't reset by each of them.
    const ownState = useMemo(() => observable.box(getInitialTableState(), { deep: false }), []);
    const openRemoveDialog = useRemoveDialog<Item, Param>(
      tableId,
      param,
      isReady,
      customizeRemoveDialog,
    );

    // The memo keeps one computed value alive, and that value tracks both the columns and the set
    // of hidden ids. Hiding a column therefore recomputes the list although the set itself is
    // still the same object.
    const tableColumns = useMemo(
      () =>
        computed(() => {
          // A column follows the one it is shown with: if "b" has `showWithColumn` "a", hiding "a"
          // hides both, while the id "b" in the set has no effect. As long as no set is there,
          // every column is shown.
          const isShown = ({
            id,
            showWithColumn = id,
          }: {
            id: string;
            showWithColumn?: string | undefined;
          }) => !hiddenColumnIds?.has(showWithColumn);

          return columns
            .get()
            .filter(isShown)
            .map((column) => toTableColumn(column, logError));
        }),
      [columns, hiddenColumnIds, logError],
    ).get();
    // The presence of the set is what counts, not its size: an empty set still lets the user hide
    // columns.
    const isConfigurable = hiddenColumnIds !== undefined;
    // The menu column serves two purposes, choosing columns in its head and the menu of each item,
    // so either is reason enough to have it.
    const hasMenu = isConfigurable || renderItemMenu !== undefined;
    // They stay while other columns come and go, and with them a menu that is open in their heads.
    const [selectionColumns, menuColumns] = useMemo(
      () => [
        isSelectable ? [getSelectionColumn(di, list)] : [],
        hasMenu ? [getMenuColumn(list, isConfigurable, renderItemMenu)] : [],
      ],
      // Whoever draws a list writes its parameter and functions anew each time.
      [isSelectable, hasMenu, isConfigurable, tableId, JSON.stringify(param)],
    );
    // Keeps the array the same between renders unless one of its three parts has changed.
    const allColumns = useMemo(
      () => [...selectionColumns, ...tableColumns, ...menuColumns],
      [selectionColumns, tableColumns, menuColumns],
    );

    // Searches only the rows that the filters keep. If the item in the details panel is filtered
    // out, no row is marked, unless the caller gave `detailsItemId`.
    const detailsItem = isDetailsItem && items.find(isDetailsItem);

    return (
      <TableView
        {...rowOptions}
        id={tableId}
        param={param as never}
        columns={allColumns as never}
        data={items}
        getRowId={getRowId}
        state={contributedState ?? ownState}
        selectedItemId={detailsItemId ?? (detailsItem && getRowId(detailsItem))}
        onRowClick={onDetails}
        noItems={
          <NoItems
            failure={
              failedLoading ? (failedToLoadMessage ?? "The list could not be loaded.") : undefined
            }
            isReady={isReady}
            // Of namespaces that nobody looks at, nothing is loaded.
            isFiltered={amountOfItems > items.length || filters.length > 0}
            loadErrors={loadErrors}
            resetFilters={resetFilters}
            {...addRemoveButtons}
          />
        }
        innerElement={
          <AddRemoveButtons
            {...(selectedItems.length > 0 && { onRemove: () => openRemoveDialog(selectedItems) })}
            removeTooltip={`Remove selected items (${selectedItems.length})`}
            {...addRemoveButtons}
          >
            {cornerContent}
          </AddRemoveButtons>
        }
        {...tableProps}
      />
    );
  },
);

/** The type of a component that is drawn by `observer` loses its parameters. */
export const NonInjectedItemListLayoutContent = TableOfList as <Item, Param extends object>(
  props: ItemListLayoutProps<Item, Param>,
) => ReactNode;

/** What is contributed on a token, each once it is there. */
const useSettled = <Instance, Param>(token: Token<(param: Param) => Instance>, param: Param) =>
  useInject(computedInjectManySettledInjectionToken)(token, param).get();

/**
 * Picks one message by precedence: failure, then loading, then filters that keep nothing, and last
 * a list that is really empty. The order matters, because a list that failed or is still loading
 * has no rows either.
 */
const NoItems = ({
  failure,
  isReady,
  isFiltered,
  loadErrors,
  resetFilters,
  onAdd,
  addTooltip,
}: {
  readonly failure: ReactNode;
  readonly isReady: boolean;
  /**
   * True if there are more items than rows, as with 12 items and 0 rows, or if a filter is set.
   */
  readonly isFiltered: boolean;
  /**
   * Errors of a load that didn't fail as a whole. They matter only in the last case.
   */
  readonly loadErrors: readonly string[];
  readonly resetFilters: () => void;
} & Pick<AddRemoveButtonsProps, "onAdd" | "addTooltip">) => {
  // Tested before readiness, so a list that failed doesn't show a spinner for ever.
  if (failure) {
    return <Centred>{failure}</Centred>;
  }

  // Until loading is complete, an empty table proves nothing, so neither of the messages below may
  // appear yet.
  if (!isReady) {
    return (
      <Centred>
        <Spinner $size="xl" />
      </Centred>
    );
  }

  // A filtered list offers to reset the filters, and an empty one offers to add an item, but only
  // if both the action and its label are given.
  return isFiltered ? (
    <Centred>
      <Span $font={{ bold: true }}>No items found.</Span>
      <Button $color="link" $font={{ underline: true }} $onClick={resetFilters}>
        Reset search
      </Button>
    </Centred>
  ) : (
    <Centred>
      {loadErrors.length > 0 ? (
        <NothingFoundSoFar errors={loadErrors} />
      ) : (
        <Span $color="textMuted">Nothing here yet</Span>
      )}
      {onAdd && addTooltip && (
        <Button $color="link" $font={{ underline: true }} $onClick={onAdd}>
          {addTooltip}
        </Button>
      )}
    </Centred>
  );
};
