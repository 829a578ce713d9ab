/*
 * Saves the filtered items of a list as a CSV file from a button in the toolbar above it. The
 * button reads two computed flags, hidden and disabled, and a click runs the export. That asks for
 * a path, takes the items and columns as they are by then, turns them into records and hands these
 * to the writer, whose failed result becomes a notification. The flags and the export share one
 * lifecycle keyed by table and param, so views with equal params use the same instances.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
  make,
} from "#core/container/injectable.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { csv } from "#core/utilities/parsers/csv.ts";
import type { AggregatedColumn } from "#resources/lists/page/list-columns.ts";
import {
  getTokensOfList,
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
  listConsumables,
} from "#resources/lists/page/list-tokens.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";
import { FileDownloadIcon } from "#ui/components/icons/named-icons.tsx";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";

/**
 * The param is compared by its JSON text, so a new object with the same fields in the same order
 * finds the instance that is already there. Fields that JSON leaves out, such as functions, can't
 * tell two lists apart.
 */
const lifecycle = lifecycleEnum.keyedSingleton({
  getInstanceKey: (_di, { tableId, param }: ListPartProps) =>
    getKeyedSingletonCompositeKey(tableId, JSON.stringify(param)),
});

/**
 * Only columns that can give a plain value go into the file. One that has nothing but rendered
 * content is left out.
 */
const isExported = (column: AggregatedColumn) => column.rawContent !== undefined;

export const exportIsDisabledInjectable = getInjectable({
  id: "export-is-disabled",
  lifecycle,
  // Asynchronous, as the items and the readiness both have to be awaited. The component has to
  // cope with the time before that.
  instantiate: async (di, { tableId, param }: ListPartProps) => {
    const items = await di.inject(listConsumables.filteredItemsInjectionToken.for(tableId), param);
    const isReady = await di.inject(listConsumables.isReadyInjectionToken.for(tableId), param);

    // A file doesn't tell that it is only the beginning of a list.
    return computed(() => items.get().length === 0 || !isReady.get());
  },
});

export const exportIsHiddenInjectable = getInjectable({
  id: "export-is-hidden",
  lifecycle,
  instantiate: (di, { tableId, param }: ListPartProps) => {
    // Without columns `some` gives false, so the button stays hidden until at least one column has
    // raw content.
    const columns = di.inject(listConsumables.aggregatedColumnsInjectionToken.for(tableId), param);

    return computed(() => !columns.get().some(isExported));
  },
});

/** Nothing is written unless all of the records can be. */
export const writeDataToCsvFileInjectable = make("write-data-to-csv-file", (di) => {
  const writeFileAtomically = di.inject(writeFileAtomicallyInjectionToken);

  return async (path: string, records: Parameters<typeof csv.stringify>[0]) => {
    // The records become text before the file system is touched. When that fails, its failed
    // result is returned as it is, and a file that already stands at the path is left alone.
    const text = csv.stringify(records, { isForSpreadsheet: true });

    return text.isOk ? writeFileAtomically(path, text.value) : text;
  };
});

export const exportItemsToCSVInjectable = getInjectable({
  id: "export-items-to-csv",
  lifecycle,
  instantiate: (di, { tableId, param }: ListPartProps) => {
    const showFileSaveDialog = di.inject(showFileSaveDialogInjectionToken);
    const showErrorNotification = di.inject(showErrorNotificationInjectionToken);
    const writeDataToCsvFile = di.inject(writeDataToCsvFileInjectable);
    const { consumables } = getTokensOfList<object, object>(tableId);
    const columns = di.inject(consumables.aggregatedColumnsInjectionToken, param);

    // The list may change while the dialog is open. Items and columns are therefore read after it
    // closes, and the file holds what the list shows at that moment.
    return async () => {
      const { canceled, filePath } = await showFileSaveDialog({
        title: "Select export location",
        buttonLabel: "Export CSV",
        defaultPath: `ostrel-export-${tableId}.csv`,
      });

      if (canceled || !filePath) {
        return;
      }

      const items = await di.inject(consumables.filteredItemsInjectionToken, param);
      // Each record maps column ids to raw values: with the columns `name` and `issuer`, an item
      // becomes `{ name: "web", issuer: "public" }`. Ids have to differ within a table, or the
      // later column overwrites the earlier one in the record.
      const exported = columns.get().filter(isExported);
      const written = await writeDataToCsvFile(
        filePath,
        items
          .get()
          .map((item) =>
            Object.fromEntries(exported.map(({ id, rawContent }) => [id, rawContent?.(item)])),
          ),
      );

      // The writer reports failure as a result, so both text that couldn't be made and a file that
      // couldn't be written end up here.
      if (!written.isOk) {
        showErrorNotification(
          `Failed to export items to CSV: ${formatUnknownError(written.error)}`,
        );
      }
    };
  },
});

export const ExportToolbarComponent = observer((list: ListPartProps) => {
  const exportItems = useInject(exportItemsToCSVInjectable, list);
  const isHidden = useInject(exportIsHiddenInjectable, list).get();
  // Undefined until the promise of the flag has settled. The button counts as disabled for that
  // long.
  const isDisabled = useInjectAsReactive(exportIsDisabledInjectable, list).get();

  return isHidden ? null : (
    <ToolbarButton
      Icon={FileDownloadIcon}
      aria-label="Export list to CSV"
      $tooltip="Export list to CSV"
      $disabled={isDisabled?.get() ?? true}
      // Stands at the end also while the search before it is on its way.
      $style={{ marginLeft: "auto" }}
      $onClick={exportItems}
    />
  );
});

export const getExportToolbarItemInjectable = (tableId: AnyTableKind) =>
  getInjectable({
    id: `export-toolbar-item-for(${tableId})`,
    injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
    // Between the 40 of the subscription errors and the 100 of the item count.
    instantiate: () => ({ orderNumber: 50, Component: ExportToolbarComponent }),
  });

/** Lets users save what a list shows as a file for spreadsheets. */
export const getExportToolbarItemBunch = ({ tableId }: { readonly tableId: AnyTableKind }) =>
  getInjectableBunch({ toolbarItemInjectable: getExportToolbarItemInjectable(tableId) });
