/*
 * Asks the user for a path, writes the records there as CSV, and shows a notification if the
 * writing fails.
 */
import { make } from "#core/container/injectable.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { writeDataToCsvFileInjectable } from "#resources/lists/toolbar/page/export-button.tsx";

/**
 * One record is one row, with its texts keyed by column header.
 */
type Records = readonly Readonly<Record<string, string>>[];

/** Saves findings as a file for spreadsheets, where the user chooses. */
export const exportFindingsInjectable = make("export-findings", (di) => {
  const showFileSaveDialog = di.inject(showFileSaveDialogInjectionToken);
  const showErrorNotification = di.inject(showErrorNotificationInjectionToken);
  const writeDataToCsvFile = di.inject(writeDataToCsvFileInjectable);

  return async (fileName: string, records: Records) => {
    const { canceled, filePath } = await showFileSaveDialog({
      title: "Select export location",
      buttonLabel: "Export CSV",
      defaultPath: fileName,
    });

    // Closing the dialog is no error, so it ends without a notification.
    if (canceled || !filePath) {
      return;
    }

    const written = await writeDataToCsvFile(filePath, records);

    // The writer reports failure in its result, which would go unnoticed without this check.
    if (!written.isOk) {
      showErrorNotification(`Failed to export findings: ${formatUnknownError(written.error)}`);
    }
  };
});
